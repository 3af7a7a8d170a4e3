import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { startLocalWorld } from './server';

const CALLER_CHECK_MS = 500;

/** `tsx local/main.ts --port 8787` runs the local back ends until they are stopped or the calling process has ended. */
async function main() {
  const { values } = parseArgs({ options: { port: { type: 'string', default: '8787' }, app: { type: 'string' } } });
  const world = await startLocalWorld({ port: Number(values.port), appUrl: values.app, isLively: true });
  console.log(`The local back ends are ready at ${world.url}`);

  // Load these early, so that the wallet's first requests don't wait for them.
  void import('./chain/prepareChain');
  void import('./createSurroundings');
  void import('./chain/fillCaches').then(({ fillCaches }) => fillCaches()).catch(console.error);

  const stop = () => void world.stop().then(() => process.exit(0));
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, stop);

  const parent = process.ppid;
  // Under tsx, watch the process above it: tsx itself stays alive when its caller is killed.
  const isUnderRunner = process.execArgv.some((argument) => argument.endsWith('tsx/dist/preflight.cjs'));
  const caller = isUnderRunner ? parentOf(parent) : parent;
  setInterval(() => {
    if (process.ppid !== parent || !isAlive(caller)) stop();
  }, CALLER_CHECK_MS);
}

function parentOf(pid: number): number {
  // A small Linux system may have no `ps`.
  const text =
    process.platform === 'linux'
      ? readFileSync(`/proc/${pid}/status`, 'utf8').match(/^PPid:(.*)$/m)?.[1]
      : execFileSync('ps', ['-o', 'ppid=', '-p', String(pid)], { encoding: 'utf8' });
  return Number(text);
}

function isAlive(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    // EPERM means that the process exists but belongs to another user.
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}

main().catch((error) => {
  console.error(error.message);
  process.exitCode = 1;
});
