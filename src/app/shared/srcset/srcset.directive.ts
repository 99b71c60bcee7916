import { Directive, ElementRef, HostAttributeToken, inject } from '@angular/core';

/**
 * Adds the sharper variants of a picture to its srcset. Their files are beside it, as "name@2x.png" and "name@3x.png":
 *
 *     <img src="assets/imgs/close/button-cerrar.png" alt="" keldaSrcset />
 */
@Directive({ selector: 'img[keldaSrcset]' })
export class KeldaSrcsetDirective {
  constructor() {
    const source = inject(new HostAttributeToken('src'), { optional: true });
    const image: HTMLImageElement = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;
    if (source) image.srcset = `${sharper(source, 2)} 2x, ${sharper(source, 3)} 3x`;
  }
}

const sharper = (source: string, density: number): string =>
  source.replace(/([^/])(\.[^./]*)?$/, (_, end: string, extension = '') => `${end}@${density}x${extension}`);
