import { readFile } from 'node:fs/promises';
import { createServer, request as forward, type IncomingMessage, type ServerResponse } from 'node:http';
import { extname, join, normalize } from 'node:path';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
};

export type AppServer = { url: string; stop(): Promise<void> };

/** Serves a built app on a free port of this machine; with a world, /world leads there. Other paths give the one page. */
export async function serveApp({ folder, worldUrl }: { folder: string; worldUrl?: string }): Promise<AppServer> {
  const server = createServer((request, response) => {
    if (worldUrl && request.url?.startsWith('/world/')) return pass(request, response, worldUrl);
    return sendFile(request, response, folder);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const address = server.address();
  if (!address || typeof address === 'string') throw new Error('the server has no port');
  return {
    url: `http://127.0.0.1:${address.port}`,
    stop: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}

async function sendFile(request: IncomingMessage, response: ServerResponse, folder: string): Promise<void> {
  const path = normalize(decodeURIComponent(new URL(request.url ?? '/', 'http://localhost').pathname));
  const name = extname(path) && !path.includes('..') ? path : '/index.html';
  const content = await readFile(join(folder, name)).catch(() => undefined);
  response.writeHead(content ? 200 : 404, { 'content-type': TYPES[extname(name)] ?? 'application/octet-stream' });
  response.end(content);
}

function pass(request: IncomingMessage, response: ServerResponse, worldUrl: string): void {
  const target = new URL((request.url ?? '').slice('/world'.length), worldUrl);
  const { method, headers } = request;
  // A sign-in message names the host that the app has asked.
  const hosts = { host: target.host, 'x-forwarded-host': headers.host };
  const onward = forward(target, { method, headers: { ...headers, ...hosts } }, (answer) => {
    response.writeHead(answer.statusCode ?? 502, answer.headers);
    answer.pipe(response);
  });
  onward.on('error', () => response.destroy());
  response.on('close', () => onward.destroy());
  request.pipe(onward);
}
