import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { BackendHost } from './BackendHost';
import { Chains } from './chain/Chains';
import { type BlockRhythm, blockRhythms } from './chain/node';
import { allowBrowsers, parseBody, RequestError, readBody, sendJson } from './http';
import { Recorder } from './recorder';

export type LocalWorld = { url: string; stop(): Promise<void> };

/**
 * Starts everything that the wallet talks to, on this machine alone:
 * `/<back end>/...`, `/chains/<network name>/v3/<key>` (the node provider), `/chains/<chain id>` and `/control`.
 * Without a port it takes a free one.
 */
export async function startLocalWorld({ port = 0, blocks = 'paced' }: LocalWorldOptions = {}): Promise<LocalWorld> {
  const server = createServer();
  await listen(server, port);
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const chains = new Chains({ blocks });
  const backends = new BackendHost({ worldUrl: url, hasChainStarted: (chainId) => chains.hasStarted(chainId) });
  const world = { chains, backends, recorder: new Recorder() };

  server.on('request', (request, response) => {
    allowBrowsers(request, response);
    serve(world, request, response).catch((error) => refuse(response, error));
  });
  return {
    url,
    async stop() {
      const closed = new Promise((resolve) => server.close(resolve));
      server.closeAllConnections();
      await Promise.all([closed, chains.stop()]);
    },
  };
}

export type LocalWorldOptions = { port?: number; blocks?: BlockRhythm };

type World = { chains: Chains; backends: BackendHost; recorder: Recorder };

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

async function serve(world: World, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
  const method = request.method ?? 'GET';
  const body = await readBody(request);
  if (method === 'OPTIONS') {
    response.writeHead(204).end();
    return;
  }

  const [service = '', ...steps] = pathname.slice(1).split('/');
  if (service === '' || service === 'control') {
    await control(world, { method, steps, body, response });
  } else if (service === 'chains') {
    if (method !== 'POST') throw new RequestError(405, 'A chain takes JSON-RPC by POST');
    const [network = ''] = steps;
    world.recorder.add(service, { network, body: parseBody(body) });
    await world.chains.answer({ network, body, response });
  } else {
    const path = `/${steps.join('/')}`;
    const query = Object.fromEntries(searchParams);
    const received = { method, path, query, headers: request.headers, body: parseBody(body) };
    world.recorder.add(service, received);
    await world.backends.answer(service, received, response);
  }
}

type ControlRequest = { method: string; steps: string[]; body: Buffer; response: ServerResponse };

/** Where a test or a person changes the world while the wallet runs. */
async function control({ chains, backends, recorder }: World, request: ControlRequest): Promise<void> {
  const { method, steps, body, response } = request;
  const [service, ...rest] = steps;
  if (!service) {
    sendJson(response, 200, { backends: backends.describe(), chains: await chains.describe() });
    return;
  }
  if (rest[0] === 'requests') {
    if (method === 'DELETE') recorder.clear(service);
    sendJson(response, 200, recorder.read(service));
    return;
  }
  if (method !== 'POST') throw new RequestError(405, 'Change a scenario by POST');
  if (service === 'chains' && rest[0]) {
    await chains.answerAsIs({ network: rest[0], body, response });
    return;
  }

  const { network, scenario, blocks } = readWishes(parseBody(body));
  if (service !== 'chains') {
    backends.setScenario(service, scenario ?? '');
  } else {
    if (scenario !== undefined || blocks === undefined) chains.setScenario({ network, scenario: scenario ?? '' });
    if (blocks !== undefined) await chains.setBlocks({ network: network ?? '', blocks: toBlockRhythm(blocks) });
  }
  response.writeHead(204).end();
}

function readWishes(body: unknown): { network?: string; scenario?: string; blocks?: string } {
  if (typeof body !== 'object' || body === null) throw new RequestError(400, 'Expected a JSON object');
  return Object.fromEntries(Object.entries(body).map(([name, value]) => [name, String(value)]));
}

function toBlockRhythm(text: string): BlockRhythm {
  const rhythm = blockRhythms.find((known) => known === text);
  if (!rhythm) throw new RequestError(400, `Blocks come ${blockRhythms.join(', ')}, not "${text}"`);
  return rhythm;
}

function refuse(response: ServerResponse, error: unknown): void {
  if (response.headersSent || response.destroyed) {
    response.destroy();
    return;
  }
  const status = error instanceof RequestError ? error.status : 500;
  sendJson(response, status, { error: error instanceof Error ? error.message : String(error) });
}
