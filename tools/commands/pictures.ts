import { run, stopOnSignals } from '../lib/processes';

/** Takes the README's pictures anew, into docs/images: `node tools/run.mjs pictures [name ...]`. */
export async function main(names: string[]): Promise<void> {
  stopOnSignals();
  const only = names.length > 0 ? ['-t', names.join('|')] : [];
  const { exitCode, output } = await run('vitest', ['run', '--config', 'e2e/pictures/vitest.config.ts', ...only]);
  console.log(output.slice(-8000));
  process.exitCode = exitCode;
}
