import type { ChildProcess } from 'node:child_process';
import { createHash } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { freePort, start } from './processes';

const ADDRESS_FILE = '.cache/world-url';

export type StartedWorld = { child: ChildProcess; port: number; url: string };

/** Starts the local back ends in a process of their own. */
export async function startWorld({ appUrl }: { appUrl?: string } = {}): Promise<StartedWorld> {
  const port = await freePort(usualPort() + 1000);
  const url = `http://127.0.0.1:${port}`;
  mkdirSync(dirname(ADDRESS_FILE), { recursive: true });
  writeFileSync(ADDRESS_FILE, url);
  const args = ['--port', String(port), ...(appUrl ? ['--app', appUrl] : [])];
  return { child: start('tsx', ['local/main.ts', ...args]), port, url };
}

/** The address of the local back ends that this checkout started last, if they still answer. */
export async function findRunningWorld(): Promise<string | undefined> {
  try {
    const url = await readFile(ADDRESS_FILE, 'utf8');
    return (await fetch(`${url}/control`, { signal: AbortSignal.timeout(10_000) })).ok ? url : undefined;
  } catch {
    return undefined;
  }
}

/**
 * A port that stays the same for this checkout and differs between checkouts: a browser keeps a wallet by its address,
 * and the wallet keeps the addresses of its nodes.
 */
export function usualPort(): number {
  const hash = createHash('sha256').update(process.cwd()).digest();
  return 8100 + (hash.readUInt16BE(0) % 800);
}
