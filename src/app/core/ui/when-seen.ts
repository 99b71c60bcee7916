/** Does it at once, or, while the app is behind another tab or another app, when somebody looks at it again. */
export function whenSeen(work: () => void): void {
  if (document.hidden) document.addEventListener('visibilitychange', () => work(), { once: true });
  else work();
}
