import { request } from 'node:http';

/** Presses a button of a provider's page, and returns the URL to which the page redirects. */
export async function pressProviderButton(button: 'pay' | 'fail', pageUrl: string): Promise<string> {
  const { host, pathname, search, port } = new URL(pageUrl);
  // Node cannot resolve the pages' host names, so connect to 127.0.0.1 and set the host header.
  const ask = { host: '127.0.0.1', port, method: 'POST', path: `${pathname}/${button}${search}`, headers: { host } };
  const text = await new Promise<string>((resolve, reject) => {
    const sent = request(ask, async (answer) => {
      let body = '';
      for await (const piece of answer) body += piece;
      resolve(body);
    });
    sent.on('error', reject).end();
  });
  const back = /id="back" href="([^"]+)"/.exec(text)?.[1];
  if (!back) throw new Error(`The page leads nowhere: ${text}`);
  return back.replaceAll('&#38;', '&');
}
