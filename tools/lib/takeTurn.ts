import { connect, createServer, type Socket } from 'node:net';

const PORT = 17357;
const GREETING = 'whole test run in ';
const GREETING_TIMEOUT_MS = 20_000;

export type TurnOptions = { port?: number; onWait?: (holder: string) => void };

/**
 * Waits until no other process on this machine has the turn, and returns a function that releases it. The turn is a
 * listening port: the system frees it however its holder ends, so no lock is left behind.
 */
export async function takeTurn({ port = PORT, onWait }: TurnOptions = {}): Promise<() => void> {
  for (let strangers = 0; strangers < 3; ) {
    const release = await tryToHold(port);
    if (release) return release;
    // The holder may just have ended, so one try proves nothing.
    strangers = (await waitForHolder(port, onWait)) ? 0 : strangers + 1;
  }
  // Another program uses the port, and may never release it. Go on without the turn.
  return () => undefined;
}

function tryToHold(port: number): Promise<(() => void) | undefined> {
  const waiting = new Set<Socket>();
  const server = createServer((socket) => {
    waiting.add(socket.unref().on('error', () => undefined));
    socket.write(GREETING + process.cwd());
  });
  const release = () => {
    server.close();
    for (const socket of waiting) socket.destroy();
  };
  return new Promise((resolve) => {
    server.on('error', () => resolve(undefined));
    server.listen(port, '127.0.0.1', () => resolve(release)).unref();
  });
}

/** Resolves with true when the holder has ended, and with false if another program uses the port. */
function waitForHolder(port: number, onWait: TurnOptions['onWait']): Promise<boolean> {
  return new Promise((resolve) => {
    let isHolder = false;
    const socket = connect(port, '127.0.0.1').setEncoding('utf8');
    socket.setTimeout(GREETING_TIMEOUT_MS, () => socket.destroy());
    socket.once('data', (text: string) => {
      isHolder = text.startsWith(GREETING);
      if (!isHolder) return void socket.destroy();
      socket.setTimeout(0);
      onWait?.(text.slice(GREETING.length));
    });
    socket.on('error', () => undefined).on('close', () => resolve(isHolder));
  });
}
