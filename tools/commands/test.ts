import { mkdirSync } from 'node:fs';
import { findBrowserForms } from '../lib/browserForms';
import { bundle, type Platform } from '../lib/bundle';
import { ensureChromium } from '../lib/chromium';
import { type Finished, run, stopAll, stopOnSignals } from '../lib/processes';
import { runSuite, type Suite } from '../lib/runSuite';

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

  const doubtful: Suite[] = [];
  const test = async (suite: Suite) => {
    const outcome = await runSuite(suite, env);
    if (outcome.failed === 0 || outcome.failedFiles.length === 0) return report(outcome);
    console.log(`again  ${suite.name}: ${outcome.failedFiles.join(', ')}\n${outcome.output.slice(-20_000)}`);
    report({ ...outcome, passed: outcome.passedInOtherFiles, failed: 0 });
    const args = [...suite.args, ...outcome.failedFiles];
    doubtful.push({ ...suite, name: `${suite.name}, failed files alone`, args, workers: 1 });
  };

  // Two lanes that together fill eight cores: with more at once, tests wait for the machine and run out of time.
  await Promise.all([
    step('format and lint', 'biome', ['ci', '.']).then(report),
    step('import borders', 'tsx', ['tools/borders.ts']).then(report),
    step('texts', 'tsx', ['tools/texts.ts', '--unused']).then(report),
    step('types', 'tsc', []).then(report),
    (async () => {
      await test({ name: 'unit tests', args: ['--project', 'node'], workers: 4 });
      await test({ name: 'screen tests', args: ['--project', 'browser'], workers: 4 });
    })(),
    (async () => {
      const web = await checkBundle('web');
      report(web);
      report(await checkBundle('android'));
      if (web.failed === 0) await test({ name: 'flows', args: ['--config', 'e2e/vitest.config.ts'], workers: 3 });
    })(),
  ]);
  // A real fault fails again on the quiet machine. What does not is printed above all the same, and wants mending.
  for (const suite of doubtful) report(await runSuite(suite, env));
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
