import { ensureChromium } from '../lib/chromium';
import { run, stopOnSignals } from '../lib/processes';

/** The quick look for every few minutes: format, lint, borders, types and the tests of what is not committed. */
export async function main(): Promise<void> {
  stopOnSignals();
  const env = { CHROMIUM_PATH: ensureChromium() };
  const steps = [
    run('biome', ['ci', '.']),
    run('tsx', ['tools/borders.ts']),
    run('tsx', ['tools/texts.ts']),
    run('tsc', []),
    run('vitest', ['run', '--changed', process.env.CHECK_SINCE ?? 'HEAD', '--passWithNoTests'], { env }),
  ];
  const results = await Promise.all(steps);
  for (const { exitCode, output } of results) if (exitCode !== 0) console.log(output.slice(-12_000));
  const failed = results.filter(({ exitCode }) => exitCode !== 0).length;
  console.log(
    failed === 0
      ? `in order (${Math.max(...results.map(({ seconds }) => seconds)).toFixed(1)} s)`
      : `${failed} of ${steps.length} failed`,
  );
  process.exitCode = failed === 0 ? 0 : 1;
}
