/** Creates a plain page with a title and HTML content. */
export function htmlPage(title: string, content: string): Response {
  const text = `<!doctype html><html lang="es"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<link rel="icon" href="data:,">
<title>${title}</title><body style="font:16px sans-serif;margin:2rem"><h1>${title}</h1><p>${content}</p>`;
  return new Response(text, { headers: { 'content-type': 'text/html; charset=utf-8' } });
}
