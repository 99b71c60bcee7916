import type { BusMessages, SessionNoticeName } from '@core/events/bus-messages';

export type SessionNotice = BusMessages['session_clear_on_token_expired'];

/** Message about a problem with the session. Each text is plain text or a translation key. */
interface NoticeRow {
  title: string;
  message: string;
  close: string;
  /**
   * True if the session is over, so that it ends when the message closes, and the user can't try to renew it again.
   * Otherwise they stay signed in.
   */
  endsSession?: true;
}

export const notices: Readonly<Record<SessionNoticeName | 'movedToAuth0', NoticeRow>> = {
  refused: {
    title: 'REFRESH_TOKEN.SESSION_EXPIRY_TITLE',
    message: 'REFRESH_TOKEN.SESSION_EXPIRY_DESC',
    close: 'CERRAR',
    endsSession: true,
  },
  movedToAuth0: {
    title: '¡Se ha completado la actualización de Kelda!',
    message: 'Por tu seguridad, te invitamos a INGRESAR nuevamente a tu cuenta.',
    close: 'CERRAR',
    endsSession: true,
  },
  serverError: {
    title: 'Ha ocurrido un error al renovar tu sesión.',
    message: 'Sigues en tu cuenta. Por favor, vuelve a intentarlo en unos minutos.',
    close: 'ENTENDIDO',
  },
  clockIsWrong: { title: '', message: 'REFRESH_TOKEN.AWS_ASYNC_TIME_MSG', close: 'OK' },
  signOutFailed: {
    title: 'Ha ocurrido un error durante tu cierre de sesión.',
    message: 'Por favor, vuelve a intentarlo en unos minutos.',
    close: 'ENTENDIDO',
  },
};
