import { createServer, type IncomingMessage, type Server, type ServerResponse, STATUS_CODES } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { BackendHost, type BackendTable } from './BackendHost';
import { backends } from './backends';
import type { BackendRequest, Surroundings } from './backends/backend';
import { Clock, type Task } from './Clock';
import { Chains } from './chain/Chains';
import type { BlockRhythm } from './chain/node';
import { allowBrowsers, parseBody, RequestError, readBody, readPageHost, sendJson } from './http';
import type { Upgrade } from './lines/acceptSocket';
import { Recorder } from './recorder';
import type { WorldParts } from './WorldParts';

export type LocalWorld = { url: string; stop(): Promise<void> };

export type LocalWorldOptions = Partial<Pick<Surroundings, 'appUrl' | 'isLively'>> & {
  /** The port; without it, a free one is chosen. */
  port?: number;
  blocks?: BlockRhythm;
  /** A test's own stand-ins, which are added to the usual ones or replace them. */
  backends?: BackendTable;
};

/** Starts the local back ends on one port. Chains and stand-ins load with their first request. */
export async function startLocalWorld(options: LocalWorldOptions = {}): Promise<LocalWorld> {
  const { port = 0, blocks = 'paced', appUrl, isLively = false } = options;
  const server = createServer();
  // Never close idle connections: it could happen just as the next request arrives.
  server.keepAliveTimeout = 0;
  // The port must be bound before the URL is built: with port 0, the system picks the number only
  // now.
  await listen(server, port);
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  const clock = new Clock();
  const chains = new Chains({ blocks, clock });
  const recorder = new Recorder();
  const lastTasks: Task[] = [];
  let surroundings: Promise<Surroundings> | undefined;
  const loadSurroundings = () => {
    surroundings ??= import('./createSurroundings').then(({ createSurroundings }) =>
      createSurroundings({
        worldUrl: url,
        appUrl,
        isLively,
        clock,
        chains,
        // `host` is declared further down; this works because the arrow function reads it only
        // when called.
        scenarioOf: (name) => host.scenarioOf(name),
        onStop: (task) => void lastTasks.push(task),
      }),
    );
    return surroundings;
  };
  const host: BackendHost = new BackendHost({
    table: { ...backends, ...options.backends },
    loadSurroundings,
    recorder,
  });
  const world = { url, appUrl, clock, chains, backends: host, recorder };

  server.on('request', (message, response) => {
    allowBrowsers(message, response);
    serve(world, message, response).catch((error) => refuse(response, error));
  });
  server.on('upgrade', (message, connection, head) => {
    // An error event without a listener would be thrown and could end the process.
    connection.on('error', () => connection.destroy());
    connect(world, { message, connection, head }).catch((error) => refuseSocket(connection, error));
  });
  return {
    url,
    async stop() {
      // Stops new connections first; the promise resolves once the open ones are gone. Upgraded
      // sockets are not among those that `closeAllConnections` ends, so the host drops them, or
      // the wait could go on.
      const closed = new Promise((resolve) => server.close(resolve));
      server.closeAllConnections();
      host.dropSockets();
      clock.stop();
      await Promise.all([closed, ...lastTasks.map((task) => task()), chains.stop()]);
    },
  };
}

async function listen(server: Server, port: number): Promise<void> {
  await new Promise<void>((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) => {
      const isTaken = error.code === 'EADDRINUSE';
      reject(
        isTaken ? new Error(`Port ${port} is in use. Stop what runs there, or choose another one with --port.`) : error,
      );
    });
    server.listen(port, '127.0.0.1', resolve);
  });
}

async function serve(world: WorldParts, message: IncomingMessage, response: ServerResponse): Promise<void> {
  const call = readCall(message, await readBody(message), response);
  const { name, request, isPage } = call;
  // Answers a preflight here, before a chain could refuse it as a method other than POST.
  if (request.method === 'OPTIONS') {
    response.writeHead(204).end();
  } else if (isPage || !['', 'control', 'chains'].includes(name)) {
    await world.backends.answer(call, response);
  } else if (name === 'chains') {
    if (request.method !== 'POST') throw new RequestError(405, 'A chain takes JSON-RPC by POST');
    // For /chains/mainnet/v3/any-key the path here is /mainnet/v3/any-key, so the second part is
    // mainnet.
    const [, network = ''] = request.path.split('/');
    world.recorder.add(name, { network, body: request.body });
    await world.chains.answer({ network, body: request.bytes, response });
  } else if (name === 'control') {
    await (await import('./control')).control(world, request, response);
  } else {
    const { headers, body } = await (await import('./page/drawFrontPage')).drawFrontPage(world);
    response.writeHead(200, headers).end(body);
  }
}

async function connect(world: WorldParts, upgrade: Upgrade): Promise<void> {
  await world.backends.connect(readCall(upgrade.message, Buffer.alloc(0), upgrade.connection), upgrade);
}

/** Finds the requested service, by the host or else by the first path segment. */
function readCall(message: IncomingMessage, bytes: Buffer, line: ServerResponse | Duplex) {
  const { pathname, searchParams: search } = new URL(`http://localhost${message.url}`);
  const { method = 'GET', headers } = message;
  const page = readPageHost(headers.host);
  const [name = '', ...steps] = pathname.slice(1).split('/');
  const ended = new AbortController();
  // Also fires after a normal answer, so the signal tells that the line is closed, not that the
  // caller gave up.
  line.once('close', () => ended.abort());
  const request: BackendRequest = {
    method,
    path: page ? pathname : `/${steps.join('/')}`,
    query: Object.fromEntries(search),
    search,
    headers,
    body: parseBody(bytes),
    bytes,
    site: page?.site,
    signal: ended.signal,
  };
  return { name: page?.name ?? name, request, isPage: page !== undefined };
}

function refuse(response: ServerResponse, error: unknown): void {
  // Let the written data leave before the connection ends.
  if (response.headersSent || response.destroyed) response.socket?.end();
  else sendJson(response, statusOf(error), { error: error instanceof Error ? error.message : String(error) });
}

/**
 * An upgrade comes without a response object, so the status line is written by hand.
 */
function refuseSocket(connection: Duplex, error: unknown): void {
  const status = statusOf(error);
  // Errors without a status of their own count as 500 and are logged, since the caller gets no
  // message.
  if (status === 500) console.error(error);
  connection.end(`HTTP/1.1 ${status} ${STATUS_CODES[status]}\r\nconnection: close\r\n\r\n`, () => connection.destroy());
}

function statusOf(error: unknown): number {
  return error instanceof RequestError ? error.status : 500;
}
