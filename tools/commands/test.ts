/*
 * Runs all checks, or with words only the matching tests, and ends with totals and an exit code.
 * Results pass through `report`, which prints them and adds them to `outcomes`. Test files that
 * failed are first set aside in `doubtful` and get a second try when the rest is done, because a
 * busy machine can fail a test by time-out. The sums must therefore be taken after `tryAgain`.
 */
import { mkdirSync } from 'node:fs';
import { fillCaches } from 'local-world';
import { findBrowserForms } from '../lib/browserForms';
import { bundle, type Platform } from '../lib/bundle';
import { ensureChromium } from '../lib/chromium';
import { type Finished, run, stopAll, stopOnSignals } from '../lib/processes';
import { runSuite, type Suite, splitFailed, tryAgain } from '../lib/runSuite';
import { takeTurn } from '../lib/takeTurn';
import { kindOfTest, listTestFiles, matchTests, type TestKind } from '../lib/testFiles';

/**
 * A suite counts its tests here, while a single command such as the type check counts as one,
 * passed or failed.
 */
type Outcome = { name: string; passed: number; failed: number; seconds: number; output: string };

/**
 * `testArea` goes through these keys in order, so their order is also the order in which the kinds
 * run.
 */
const SUITES: Record<TestKind, Omit<Suite, 'name'>> = {
  'unit tests': { args: ['--project', 'node'], workers: 4 },
  'screen tests': { args: ['--project', 'browser'], workers: 4 },
  flows: { args: ['--config', 'e2e/vitest.config.ts'], workers: 3 },
  'simulated phone': { args: ['--config', 'tools/simulated-android/vitest.config.ts'], workers: 2 },
};

const outcomes: Outcome[] = [];
const doubtful: Suite[] = [];

/** Everything that must hold before work lands; with words, only the tests and flows whose path holds one of them. */
export async function main(words: string[]): Promise<void> {
  stopOnSignals();
  mkdirSync('.cache', { recursive: true });
  // Set before any suite starts, so that child processes can find the browser in their
  // environment.
  process.env.CHROMIUM_PATH = ensureChromium();
  await fillCaches();
  await (words.length > 0 ? testArea(words) : testEverything());
  const secondTries = await tryAgain(doubtful, report);
  await stopAll();

  const passed = outcomes.reduce((sum, outcome) => sum + outcome.passed, 0);
  const failed = outcomes.reduce((sum, outcome) => sum + outcome.failed, 0);
  process.exitCode = failed > 0 ? 1 : 0;
  console.log(['', ...secondTries, `${passed} passed, ${failed} failed`].join('\n'));
}

async function testEverything(): Promise<void> {
  // Held until this process ends. Two whole runs at once would starve each other into time-outs.
  await takeTurn({ onWait: (checkout) => console.log(`Waiting for the whole run in ${checkout} ...`) });
  // Two sequences fill eight cores. With more at once, tests time out.
  await Promise.all([
    step('format and lint', 'biome', ['ci', '--colors=off', '.']).then(report),
    step('import borders', 'tsx', ['tools/borders.ts']).then(report),
    step('texts', 'tsx', ['tools/texts.ts', '--unused']).then(report),
    step('list of packages', 'tsx', ['tools/write-package-list.ts', '--check']).then(report),
    step('comments', 'tsx', ['tools/comments.ts']).then(report),
    step('types', 'tsc', ['--incremental', 'false', '--tsBuildInfoFile', 'null']).then(report),
    (async () => {
      await test('unit tests');
      await test('screen tests');
    })(),
    (async () => {
      const web = await checkBundle('web');
      // Reported at once, so a failed web bundle is seen and counted even though its flows run
      // only after the Android part.
      report(web);
      const android = await checkBundle('android');
      report(android);
      // Without its bundle a suite has nothing to run against. The run still fails, since the
      // bundle's own failure has been reported.
      if (android.failed === 0) await test('simulated phone');
      if (web.failed === 0) await test('flows');
    })(),
  ]);
}

/** One suite after the other and with half the workers, since it runs beside whatever else the machine does. */
async function testArea(words: string[]): Promise<void> {
  const { matched, idleWords } = matchTests({ words, files: listTestFiles() });
  // One word without a match fails the whole call, even if the others match. Otherwise a mistyped
  // name would look like a passed test.
  if (idleWords.length > 0) {
    const output = `No test or flow has this in its path: ${idleWords.join(', ')}`;
    return report({ name: 'finding tests', passed: 0, failed: 1, seconds: 0, output });
  }
  for (const kind of Object.keys(SUITES) as TestKind[]) {
    const files = matched.filter((file) => kindOfTest(file) === kind);
    if (files.length > 0) await test(kind, { files, workers: 2 });
  }
}

/**
 * Ends in one of two ways: the outcome is reported as it is, or the failed files are held back for
 * a second try and only the rest is reported now. `narrowed` is spread last, so its two workers
 * win over the number in `SUITES`.
 */
async function test(kind: TestKind, narrowed?: Partial<Suite>): Promise<void> {
  const suite = { name: kind, ...SUITES[kind], ...narrowed };
  const outcome = await runSuite(suite);
  // A suite that fails without naming a file, for instance because it never started, leaves
  // nothing to repeat, so its failure is final.
  if (outcome.failed === 0 || outcome.failedFiles.length === 0) return report(outcome);
  console.log(
    `again  ${suite.name}: ${outcome.failedFiles.map(({ path }) => path).join(', ')}\n${outcome.output.slice(-20_000)}`,
  );
  // With 40 passes in sound files and two files failed, this reports 40 passed and 0 failed. The
  // two files go to `doubtful`, and only their second try decides about the exit code.
  report({ ...outcome, passed: outcome.passedInOtherFiles, failed: 0 });
  doubtful.push(...splitFailed(suite, outcome));
}

function report(outcome: Outcome): void {
  outcomes.push(outcome);
  const mark = outcome.failed > 0 ? 'FAILED' : 'ok';
  // The padding to seven characters puts the names after `ok` and `FAILED` in one column.
  console.log(`${mark.padEnd(7)}${outcome.name} (${outcome.passed} passed, ${outcome.seconds.toFixed(1)} s)`);
  if (outcome.failed > 0) console.log(outcome.output.slice(-20_000));
}

async function step(name: string, command: string, args: string[]): Promise<Outcome> {
  return toOutcome(name, await run(command, args));
}

function toOutcome(name: string, { exitCode, output, seconds }: Finished): Outcome {
  return { name, passed: exitCode === 0 ? 1 : 0, failed: exitCode === 0 ? 0 : 1, seconds, output };
}

async function checkBundle(platform: Platform): Promise<Outcome> {
  const result = await bundle({ platform });
  // Only a finished Android bundle is searched; after a failed build, the bundler's own output is
  // what must be shown.
  const foreign = result.exitCode === 0 && platform === 'android' ? findBrowserForms(result.folder) : [];
  const output = foreign.length > 0 ? `browser forms in the Android bundle:\n${foreign.join('\n')}` : result.output;
  // Any browser form found turns a build that ended with 0 into a failure. In all other cases the
  // bundler's exit code stands.
  return toOutcome(`${platform} bundle`, { ...result, output, exitCode: foreign.length > 0 ? 1 : result.exitCode });
}
