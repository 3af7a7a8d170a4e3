import { parseArgs } from 'node:util';
import { startLocalWorld } from './server';

const PARENT_CHECK_MS = 500;

/** `tsx local/main.ts --port 8787` runs the local world until it is told to stop or its parent has gone. */
async function main() {
  const { values } = parseArgs({ options: { port: { type: 'string', default: '8787' } } });
  const world = await startLocalWorld({ port: Number(values.port) });
  console.log(`The local world is ready at ${world.url}`);

  const stop = () => void world.stop().then(() => process.exit(0));
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, stop);
  const parent = process.ppid;
  setInterval(() => process.ppid !== parent && stop(), PARENT_CHECK_MS);
}

main().catch((error) => {
  console.error(error.message);
  process.exitCode = 1;
});
