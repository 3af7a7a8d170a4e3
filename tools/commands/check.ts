import { execFileSync } from 'node:child_process';
import { ensureChromium } from '../lib/chromium';
import { findNearestTests } from '../lib/findNearestTests';
import { run, stopOnSignals } from '../lib/processes';
import { kindOfTest, listTestFiles } from '../lib/testFiles';

/**
 * The quick look for every few minutes: format, lint, borders, types and the tests beside what has changed since the
 * last commit. A screen test loads the whole app, so it runs only when it has changed itself, or with `--screens`.
 */
export async function main(args: string[]): Promise<void> {
  stopOnSignals();
  const changed = [
    ...listFiles('diff', '--name-only', process.env.CHECK_SINCE ?? 'HEAD'),
    ...listFiles('ls-files', '--others', '--exclude-standard'),
  ];
  const tests = listTestFiles().filter((file) => ['unit tests', 'screen tests'].includes(kindOfTest(file)));
  const nearest = findNearestTests({ changed, tests });
  const skipped = args.includes('--screens')
    ? []
    : nearest.filter((test) => kindOfTest(test) === 'screen tests' && !changed.includes(test));
  const chosen = nearest.filter((test) => !skipped.includes(test));

  const steps = [
    run('biome', ['ci', '.']),
    run('tsx', ['tools/borders.ts']),
    run('tsx', ['tools/texts.ts']),
    run('tsc', []),
    ...runTests('node', chosen),
    ...runTests('browser', chosen),
  ];
  const results = await Promise.all(steps);
  for (const { exitCode, output } of results) if (exitCode !== 0) console.log(output.slice(-12_000));
  if (skipped.length > 0) console.log(`Not run without "-- --screens": ${skipped.join(', ')}`);
  const failed = results.filter(({ exitCode }) => exitCode !== 0).length;
  const longest = Math.max(...results.map(({ seconds }) => seconds)).toFixed(1);
  console.log(
    failed === 0 ? `in order (${chosen.length} test files, ${longest} s)` : `${failed} of ${steps.length} failed`,
  );
  process.exitCode = failed === 0 ? 0 : 1;
}

/** Vitest looks for names without regard to case or ending: only the project tells `menu.test.ts` and `Menu.test.tsx` apart. */
function runTests(project: 'node' | 'browser', chosen: string[]) {
  const tests = chosen.filter((test) => (kindOfTest(test) === 'screen tests') === (project === 'browser'));
  if (tests.length === 0) return [];
  return [run('vitest', ['run', '--project', project, ...tests], { env: { CHROMIUM_PATH: ensureChromium() } })];
}

function listFiles(...args: string[]): string[] {
  return execFileSync('git', args, { encoding: 'utf8' }).split('\n').filter(Boolean);
}
