/*
 * Answers HTTP requests on a loopback port, either from the files of a folder or by passing them
 * on to another local server. `toWorld` makes that choice for plain requests and upgrades alike,
 * and gives undefined for what stays here. Plain requests then go on through `pass`, and upgraded
 * ones through `passSocket`, which copies raw bytes both ways.
 */
import { readFile } from 'node:fs/promises';
import {
  createServer,
  request as forward,
  type IncomingHttpHeaders,
  type IncomingMessage,
  type ServerResponse,
} from 'node:http';
import { connect } from 'node:net';
import { extname, join, normalize } from 'node:path';
import type { Duplex } from 'node:stream';
import { breakLine, readPageHost } from 'local-world';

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

/**
 * Serves a built app on a free port of this machine. With `worldUrl`, `/world` and the hosts of the stand-ins' pages
 * lead to the local back ends, sockets and streams too. Every other path gives the app's page.
 */
export async function serveApp({ folder, worldUrl }: { folder: string; worldUrl?: string }): Promise<AppServer> {
  const server = createServer((request, response) => {
    const onward = toWorld(request, worldUrl);
    return onward ? pass(request, response, onward) : sendFile(request, response, folder);
  });
  const sockets = new Set<Duplex>();
  server.on('upgrade', (request, socket, head) => {
    const onward = toWorld(request, worldUrl);
    if (!onward) return socket.destroy();
    // `closeAllConnections` does not reach a socket once it is upgraded, so each is kept here
    // until it closes, for `stop` to destroy.
    sockets.add(socket.on('close', () => sockets.delete(socket)));
    passSocket(socket, head, onward);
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
        for (const socket of sockets) socket.destroy();
      }),
  };
}

async function sendFile(request: IncomingMessage, response: ServerResponse, folder: string): Promise<void> {
  const path = normalize(decodeURIComponent(new URL(request.url ?? '/', 'http://localhost').pathname));
  // A path without an extension, such as `/settings/network`, gets the app's page, so that its own
  // routes load. A missing `/a.png` gives 404 with no body.
  const name = extname(path) && !path.includes('..') ? path : '/index.html';
  const content = await readFile(join(folder, name)).catch(() => undefined);
  response.writeHead(content ? 200 : 404, { 'content-type': TYPES[extname(name)] ?? 'application/octet-stream' });
  response.end(content);
}

type Onward = { hostname: string; port: number; method?: string; path: string; headers: IncomingHttpHeaders };

function toWorld({ method, url = '', headers }: IncomingMessage, worldUrl: string | undefined): Onward | undefined {
  if (!worldUrl) return undefined;
  const { host, hostname, port } = new URL(worldUrl);
  const target = { hostname, port: Number(port), method };
  // Path and headers stay as they came, since the host alone tells which page is meant.
  if (readPageHost(headers.host)) return { ...target, path: url, headers };
  // `/world/rpc?id=1` goes on as `/rpc?id=1`. Plain `/world` has no second slash and stays with
  // the app.
  if (!url.startsWith('/world/')) return undefined;
  // A sign-in message names the host that the app has asked.
  return {
    ...target,
    path: url.slice('/world'.length),
    headers: { ...headers, host, 'x-forwarded-host': headers.host },
  };
}

function pass(request: IncomingMessage, response: ServerResponse, onward: Onward): void {
  // Below /world, a stand-in's page or picture would run its scripts with the wallet's origin, whatever its own policy.
  const confinement = readPageHost(request.headers.host) ? {} : { 'content-security-policy': 'sandbox' };
  // Once the headers are out, no other status can be sent: ending the connection is what tells the
  // client of the failure.
  const end = () => (response.headersSent ? response.socket?.end() : breakLine(response.socket));
  const passed = forward(onward, (answer) => {
    // The confinement comes last and so replaces a policy in the answer, whose header names Node
    // has put in lower case. Flushing lets a stream open before its first data.
    response.writeHead(answer.statusCode ?? 502, { ...answer.headers, ...confinement }).flushHeaders();
    answer.on('error', end).pipe(response);
  });
  passed.on('error', end);
  // A client that leaves early also ends the request behind it, which an open stream would
  // otherwise outlive.
  response.on('close', () => passed.destroy());
  request.pipe(passed);
}

function passSocket(socket: Duplex, head: Buffer, { hostname, port, method, path, headers }: Onward): void {
  const passed = connect(port, hostname);
  const lines = Object.entries(headers).map(([name, value]) => `${name}: ${value}\r\n`);
  // Node has already read the request off the socket, so it is written out again. `head` holds
  // bytes that came right after it, and must go before anything piped.
  passed.write(`${method} ${path} HTTP/1.1\r\n${lines.join('')}\r\n`);
  passed.write(head);
  socket.pipe(passed).pipe(socket);
  passed.on('error', () => socket.destroy());
  // `pipe` passes on neither errors nor a sudden close, so each side destroys the other.
  socket.on('error', () => socket.destroy()).on('close', () => passed.destroy());
}
