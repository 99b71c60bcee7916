#!/usr/bin/env bash
# Generates the spoken guidance for the scan of a customer's face. Needs espeak-ng and lame.
set -euo pipefail
cd "$(dirname "$0")/../public/assets/facetec/core-sdk/Vocal_Guidance_Audio_Files"
say() { espeak-ng -v es-419 -s 150 -g 2 --stdout "$2" | lame --quiet -m m -b 32 - "$1_sound_file.mp3"; }
say please_frame_your_face 'Encuadra tu rostro en el óvalo.'
say please_move_closer 'Acércate un poco más.'
say please_retry 'Inténtalo de nuevo.'
say uploading 'Un momento, por favor.'
say facescan_successful 'Listo. Ya tenemos tu rostro.'
say please_press_button 'Presiona el botón para comenzar.'
