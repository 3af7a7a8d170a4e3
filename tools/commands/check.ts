import { execFileSync } from 'node:child_process';
import { ensureChromium } from '../lib/chromium';
import { findNearestTests } from '../lib/findNearestTests';
import { run, stopOnSignals } from '../lib/processes';
import { runSuite, type Suite, type SuiteOutcome, splitFailed, tryAgain } from '../lib/runSuite';
import { kindOfTest, listTestFiles } from '../lib/testFiles';

const STEPS: Record<string, [command: string, ...args: string[]]> = {
  // The codes of its colours would fill the part of the output that is shown.
  'format and lint': ['biome', 'ci', '--colors=off', '.'],
  'import borders': ['tsx', 'tools/borders.ts'],
  texts: ['tsx', 'tools/texts.ts'],
  'list of packages': ['tsx', 'tools/write-package-list.ts', '--check'],
  comments: ['tsx', 'tools/comments.ts'],
  // A change anywhere can break a path in the docs, or make a shipped copy old, so these tests always run.
  'docs and extensions': ['vitest', 'run', '--project', 'node', 'tools/docs', 'tools/moxelTexts', 'tools/write-'],
  types: ['tsc'],
};

const failed: string[] = [];

/**
 * The quick look for every few minutes: format, lint, borders, texts, types and the tests beside what has changed since
 * the last commit. A screen test loads the whole app, so it runs only when it has changed itself, or with `--screens`.
 */
export async function main(args: string[]): Promise<void> {
  stopOnSignals();
  const started = Date.now();
  const { chosen, skipped } = chooseTests(args.includes('--screens'));
  if (chosen.length > 0) process.env.CHROMIUM_PATH = ensureChromium();
  const [doubtful] = await Promise.all([runTests(chosen), ...Object.keys(STEPS).map(runStep)]);
  const secondTries = await tryAgain(doubtful, report);

  if (skipped.length > 0) console.log(`Not run without "-- --screens": ${skipped.join(', ')}`);
  for (const line of secondTries) console.log(line);
  const seconds = ((Date.now() - started) / 1000).toFixed(1);
  const verdict = failed.length > 0 ? `failed: ${failed.join(', ')}` : 'in order';
  console.log(`${verdict} (${chosen.length} test files, ${seconds} s)`);
  process.exitCode = failed.length > 0 ? 1 : 0;
}

function chooseTests(hasScreens: boolean) {
  const changed = [
    ...listFiles('diff', '--name-only', process.env.CHECK_SINCE ?? 'HEAD'),
    ...listFiles('ls-files', '--others', '--exclude-standard'),
  ];
  const tests = listTestFiles().filter((file) => ['unit tests', 'screen tests'].includes(kindOfTest(file)));
  const nearest = findNearestTests({ changed, tests });
  const isSkipped = (test: string) => !hasScreens && kindOfTest(test) === 'screen tests' && !changed.includes(test);
  return { chosen: nearest.filter((test) => !isSkipped(test)), skipped: nearest.filter(isSkipped) };
}

async function runStep(name: string): Promise<void> {
  const [command, ...args] = STEPS[name]!;
  const { exitCode, output } = await run(command, args);
  report({ name, failed: exitCode, output });
}

/** Gives the files that failed, to be tried once more when nothing else runs. */
async function runTests(chosen: string[]): Promise<Suite[]> {
  // Vitest looks for names without regard to case or ending: only the project tells `menu.test.ts` and `Menu.test.tsx` apart.
  const suites: Suite[] = [
    { name: 'unit tests', args: ['--project', 'node'], workers: 4 },
    { name: 'screen tests', args: ['--project', 'browser'], workers: 2 },
  ].map((suite) => ({ ...suite, files: chosen.filter((test) => kindOfTest(test) === suite.name) }));
  const doubtful = suites
    .filter(({ files }) => files!.length > 0)
    .map(async (suite) => {
      const outcome = await runSuite(suite);
      const again = splitFailed(suite, outcome);
      if (again.length === 0) report(outcome);
      return again;
    });
  return (await Promise.all(doubtful)).flat();
}

function report({ name, failed: count, output }: Pick<SuiteOutcome, 'name' | 'failed' | 'output'>): void {
  if (count === 0) return;
  failed.push(name);
  console.log(`${name} failed:\n${output.slice(-12_000)}`);
}

function listFiles(...args: string[]): string[] {
  return execFileSync('git', args, { encoding: 'utf8' }).split('\n').filter(Boolean);
}
