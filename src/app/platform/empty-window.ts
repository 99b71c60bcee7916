/**
 * Opens an empty window for a page that gets no access to the app. Returns null if the browser blocks it. Safari blocks
 * every window that doesn't open directly after a tap, before the app has waited for anything.
 */
export function openEmptyWindow(): Window | null {
  const opened = window.open('', '_blank');
  if (opened) opened.opener = null;
  return opened;
}
