import type { BusMessages } from '@core/events/bus-messages';

export type SessionNotice = BusMessages['session_clear_on_token_expired'];

/** Texts are translation keys, or stand as they are. */
interface NoticeRow {
  title: string;
  message: string;
  close: string;
  /** What closing it means; else the user stays signed in. */
  endsSession?: true;
}

export const notices = {
  logoutFailed: {
    title: 'Ha ocurrido un error durante tu cierre de sesión.',
    message: 'Por favor, vuelve a intentarlo en unos minutos.',
    close: 'ENTENDIDO',
  },
  clockIsWrong: { title: '', message: 'REFRESH_TOKEN.AWS_ASYNC_TIME_MSG', close: 'OK', endsSession: true },
  movedToAuth0: {
    title: '¡Se ha completado la actualización de Kelda!',
    message: 'Por tu seguridad, te invitamos a INGRESAR nuevamente a tu cuenta.',
    close: 'CERRAR',
    endsSession: true,
  },
  expired: {
    title: 'REFRESH_TOKEN.SESSION_EXPIRY_TITLE',
    message: 'REFRESH_TOKEN.SESSION_EXPIRY_DESC',
    close: 'CERRAR',
    endsSession: true,
  },
} as const satisfies Record<string, NoticeRow>;

export function noticeFor(notice: SessionNotice, isFromBeforeAuth0: boolean): NoticeRow {
  if (notice.auth0MagicLinkLogoutRetry) return notices.logoutFailed;
  if (notice.isSignatureExpired) return notices.clockIsWrong;
  return isFromBeforeAuth0 ? notices.movedToAuth0 : notices.expired;
}
