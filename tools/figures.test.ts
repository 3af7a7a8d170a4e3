import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';

/**
 * Figures that stay English in every language of the app: in German "$1.250" is a thousand times as much as "$1,250".
 */
const ENGLISH_ONLY = [
  { form: 'dollars before an expression in place of a formatter', use: /\$\$\{/ },
  { form: 'a rounded number before a percent sign in place of `formatPercent`', use: /\.toFixed\([^()]*\)\)*\}%/ },
];

const sources = execFileSync('git', ['ls-files', '-co', '--exclude-standard', 'app'], { encoding: 'utf8' })
  .split('\n')
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file) && !file.endsWith('lightweightChartsLibrary.ts'))
  .map((file) => ({ file, source: readFileSync(file, 'utf8') }));

it.each(ENGLISH_ONLY)('no screen writes $form', ({ use }) => {
  expect(sources.filter(({ source }) => use.test(source)).map(({ file }) => file)).toEqual([]);
});
