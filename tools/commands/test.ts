import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { findBrowserForms } from '../lib/browserForms';
import { bundle, type Platform } from '../lib/bundle';
import { ensureChromium } from '../lib/chromium';
import { type Finished, run, stopAll, stopOnSignals } from '../lib/processes';

type Outcome = { name: string; passed: number; failed: number; seconds: number; output: string };

/** Everything that must hold before work lands. What is independent runs side by side. */
export async function main(): Promise<void> {
  stopOnSignals();
  mkdirSync('.cache', { recursive: true });
  const env = { CHROMIUM_PATH: ensureChromium() };
  const outcomes: Outcome[] = [];
  const report = (outcome: Outcome) => {
    outcomes.push(outcome);
    const mark = outcome.failed > 0 ? 'FAILED' : 'ok';
    console.log(`${mark.padEnd(7)}${outcome.name} (${outcome.passed} passed, ${outcome.seconds.toFixed(1)} s)`);
    if (outcome.failed > 0) console.log(outcome.output.slice(-20_000));
  };

  const webBundle = checkBundle('web');
  await Promise.all([
    step('format and lint', 'biome', ['ci', '.']).then(report),
    step('import borders', 'tsx', ['tools/borders.ts']).then(report),
    step('texts', 'tsx', ['tools/texts.ts', '--unused']).then(report),
    step('types', 'tsc', []).then(report),
    webBundle.then(report),
    // One after the other: both compile the whole app, and the tests need cores too.
    webBundle.then(() => checkBundle('android')).then(report),
    tests('unit and screen tests', 'vitest.config.ts', env).then(report),
    webBundle.then(({ failed }) => (failed ? undefined : tests('flows', 'e2e/vitest.config.ts', env).then(report))),
  ]);
  await stopAll();

  const passed = outcomes.reduce((sum, outcome) => sum + outcome.passed, 0);
  const failed = outcomes.reduce((sum, outcome) => sum + outcome.failed, 0);
  process.exitCode = failed > 0 ? 1 : 0;
  console.log(`\n${passed} passed, ${failed} failed`);
}

async function step(name: string, command: string, args: string[]): Promise<Outcome> {
  return toOutcome(name, await run(command, args));
}

function toOutcome(name: string, { exitCode, output, seconds }: Finished): Outcome {
  return { name, passed: exitCode === 0 ? 1 : 0, failed: exitCode === 0 ? 0 : 1, seconds, output };
}

async function checkBundle(platform: Platform): Promise<Outcome> {
  const result = await bundle({ platform });
  const foreign = result.exitCode === 0 && platform === 'android' ? findBrowserForms(result.folder) : [];
  const output = foreign.length > 0 ? `browser forms in the Android bundle:\n${foreign.join('\n')}` : result.output;
  return toOutcome(`${platform} bundle`, { ...result, output, exitCode: foreign.length > 0 ? 1 : result.exitCode });
}

async function tests(name: string, config: string, env: Record<string, string>): Promise<Outcome> {
  const report = `.cache/${config.replaceAll('/', '-')}.json`;
  rmSync(report, { force: true });
  const args = ['run', '--config', config, '--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const { exitCode, output, seconds } = await run('vitest', args, { env });
  const counts = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : {};
  const passed = Number(counts.numPassedTests ?? 0);
  const failed = Number(counts.numFailedTests ?? 0);
  // A file that cannot be loaded fails no test of its own, and neither does an error outside of all tests.
  return { name, passed, failed: exitCode === 0 ? failed : Math.max(failed, 1), seconds, output };
}
