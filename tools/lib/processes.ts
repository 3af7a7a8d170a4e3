import { type ChildProcess, spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { delimiter, resolve } from 'node:path';

const children = new Set<ChildProcess>();
/** True once `stopAll` has been called: a child that ends after that did not fail. */
export let isStopping = false;

export type StartOptions = { env?: Record<string, string>; cwd?: string };
export type Finished = { exitCode: number; output: string; seconds: number };

/** Runs a command of node_modules/.bin or the system to its end and keeps what it printed. */
export function run(command: string, args: string[], options: StartOptions = {}): Promise<Finished> {
  const started = Date.now();
  const child = start(command, args, options);
  const chunks: Buffer[] = [];
  child.stdout?.on('data', (chunk) => chunks.push(chunk));
  child.stderr?.on('data', (chunk) => chunks.push(chunk));
  return new Promise((done) => {
    const finish = (exitCode: number, extra = '') => {
      const output = Buffer.concat(chunks).toString('utf8') + extra;
      done({ exitCode, output, seconds: (Date.now() - started) / 1000 });
    };
    child.on('error', (error) => finish(1, String(error)));
    child.on('close', (code) => finish(code ?? 1));
  });
}

/** Starts a child in a process group of its own, so that whatever it starts in turn ends with it. */
export function start(command: string, args: string[], { env = {}, cwd }: StartOptions = {}): ChildProcess {
  const child = spawn(command, args, {
    cwd,
    detached: true,
    stdio: ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, PATH: `${resolve('node_modules/.bin')}${delimiter}${process.env.PATH}`, ...env },
  });
  children.add(child);
  child.on('close', () => children.delete(child));
  return child;
}

export async function stopAll(): Promise<void> {
  isStopping = true;
  const running = [...children];
  for (const child of running) signalGroup(child, 'SIGTERM');
  const ended = Promise.all(running.map((child) => new Promise((resolve) => child.once('close', resolve))));
  const patience = new Promise((resolve) => setTimeout(resolve, 4000).unref());
  if (running.length > 0) await Promise.race([ended, patience]);
  for (const child of running) signalGroup(child, 'SIGKILL');
}

/** Ends everything that was started here when this process is told to stop. */
export function stopOnSignals(): void {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, () => {
      if (isStopping) return;
      void stopAll().then(() => process.exit(signal === 'SIGINT' ? 0 : 143));
    });
  }
}

export async function freePort(preferred?: number): Promise<number> {
  if (preferred !== undefined && (await isFree(preferred))) return preferred;
  return new Promise((resolve, reject) => {
    const server = createServer();
    server.on('error', reject);
    server.listen(0, '127.0.0.1', () => {
      const address = server.address();
      server.close(() =>
        address && typeof address === 'object' ? resolve(address.port) : reject(new Error('no port')),
      );
    });
  });
}

export function isFree(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const server = createServer();
    server.on('error', () => resolve(false));
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(true)));
  });
}

function signalGroup(child: ChildProcess, signal: NodeJS.Signals) {
  try {
    if (child.pid) process.kill(-child.pid, signal);
  } catch {
    // The group has ended already.
  }
}
