import { existsSync, readFileSync, rmSync } from 'node:fs';
import { relative } from 'node:path';
import { stripVTControlCharacters } from 'node:util';
import { run } from './processes';

/** Without `files`, the suite has all tests of its kind. A second try has the `failures` of the first. */
export type Suite = { name: string; args: string[]; workers: number; files?: string[]; failures?: string[] };

type FileResult = {
  name: string;
  status: string;
  assertionResults: { status: string; title: string; failureMessages: string[] }[];
};

/** Runs one suite of tests and counts them. `failedFiles` is empty when a failure belongs to no file. */
export async function runSuite({ name, args, workers, files: wanted = [] }: Suite) {
  const report = `.cache/${name.replace(/\W+/g, '-')}-${process.pid}.json`;
  const reporting = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const { exitCode, output, seconds } = await run('vitest', ['run', ...args, ...wanted, ...reporting], {
    // The flag of this name does not reach the browser project.
    env: { NO_COLOR: '1', VITEST_MAX_WORKERS: String(workers) },
  });
  const files: FileResult[] = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')).testResults : [];
  rmSync(report, { force: true });
  const stray = findStrayErrors(output);
  const failedFiles = files.filter(
    ({ name, status }) => status === 'failed' || stray.origins.includes(relative('.', name)),
  );
  return {
    name,
    seconds,
    output,
    passed: count(files, 'passed'),
    passedInOtherFiles: count(files, 'passed') - count(failedFiles, 'passed'),
    // A file that cannot be loaded fails no test of its own, and neither does an error outside of all tests.
    failed: Math.max(count(files, 'failed'), exitCode === 0 ? 0 : 1),
    failedFiles: stray.hasUnknownOrigin
      ? []
      : failedFiles.map((file) => ({ path: relative('.', file.name), failures: describeFailures(file) })),
  };
}

export type SuiteOutcome = Awaited<ReturnType<typeof runSuite>>;

/** The failed files of a run, each as a suite of its own. */
export function splitFailed(suite: Suite, { failedFiles }: SuiteOutcome): Suite[] {
  return failedFiles.map(({ path, failures }) => ({
    ...suite,
    name: `${path} alone`,
    files: [path],
    workers: 1,
    failures,
  }));
}

/** Runs each file once more. A real fault fails again on the quiet machine; what passes now is named all the same. */
export async function tryAgain(suites: Suite[], report: (outcome: SuiteOutcome) => void): Promise<string[]> {
  const lines: string[] = [];
  for (const suite of suites) {
    const outcome = await runSuite(suite);
    report(outcome);
    lines.push(`${outcome.failed > 0 ? 'failed both tries' : 'passed only at the second try'}: ${suite.files}`);
    lines.push(...(suite.failures ?? []).map((failure) => `  the first time: ${failure}`));
  }
  return lines;
}

/** Each failed test of a file, with the beginning of its error. */
function describeFailures({ assertionResults }: FileResult): string[] {
  return assertionResults
    .filter(({ status }) => status === 'failed')
    .map(({ title, failureMessages }) => {
      const error = stripVTControlCharacters(failureMessages.join(' ')).replace(/\s+/g, ' ');
      return `${title}: ${error.slice(0, 300)}`;
    });
}

/** What was thrown outside of all tests, and by which files. */
function findStrayErrors(output: string): { origins: string[]; hasUnknownOrigin: boolean } {
  const thrown = Number(/Vitest caught (\d+) unhandled error/.exec(output)?.[1] ?? 0);
  const origins = [...output.matchAll(/This error originated in "([^"]+)"/g)].map(([, name = '']) => name);
  return { origins, hasUnknownOrigin: origins.length < thrown };
}

function count(files: FileResult[], wanted: string): number {
  return files.flatMap((file) => file.assertionResults).filter(({ status }) => status === wanted).length;
}
