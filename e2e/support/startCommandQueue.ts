import { createServer, type IncomingMessage } from 'node:http';
import { json } from 'node:stream/consumers';
import { onTestFinished } from 'vitest';
import type { E2ECommand } from '~/core/TestMode/commands';

export type CommandQueue = {
  port: number;
  /** Queues a command, which the app takes a moment later. */
  send(command: E2ECommand): void;
  /** Resolves with the next state that the app sends. */
  readState(): Promise<ExportedState>;
};

type ExportedState = { redux: Record<string, unknown>; engine: Record<string, Record<string, unknown>> };

const HEADERS = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': 'content-type',
  'content-type': 'application/json',
};

/** Serves commands to an app in the test mode. */
export async function startCommandQueue(): Promise<CommandQueue> {
  let waiting: E2ECommand[] = [];
  let takeState: (state: ExportedState) => void = () => {};
  const answer = async ({ method, url }: IncomingMessage, body: () => Promise<unknown>): Promise<unknown> => {
    if (method === 'POST' && url === '/exported-state') takeState((await body()) as ExportedState);
    if (method !== 'GET' || url !== '/commands') return {};
    const commands = waiting;
    waiting = [];
    return commands;
  };
  const server = createServer(async (request, response) => {
    response.writeHead(200, HEADERS).end(JSON.stringify(await answer(request, () => json(request))));
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => {
    server.close();
    server.closeAllConnections();
  });
  const address = server.address();
  if (!address || typeof address === 'string') throw new Error('the command queue has no port');
  const send = (command: E2ECommand) => void waiting.push(command);
  return {
    port: address.port,
    send,
    readState: () =>
      new Promise((resolve) => {
        takeState = resolve;
        send({ type: 'export-state', args: {} });
      }),
  };
}
