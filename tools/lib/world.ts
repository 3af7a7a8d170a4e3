import type { ChildProcess } from 'node:child_process';
import { createHash } from 'node:crypto';
import { freePort, start } from './processes';

export type StartedWorld = { child: ChildProcess; port: number; url: string };

/** Starts the local world in a process of its own. */
export async function startWorld(): Promise<StartedWorld> {
  const port = await freePort(usualPort() + 1000);
  return { child: start('tsx', ['local/main.ts', '--port', String(port)]), port, url: `http://127.0.0.1:${port}` };
}

/**
 * The same for each start of this checkout, and another for the next checkout: a browser keeps a wallet by its address,
 * and the wallet keeps the addresses of its nodes.
 */
export function usualPort(): number {
  const hash = createHash('sha256').update(process.cwd()).digest();
  return 8100 + (hash.readUInt16BE(0) % 800);
}
