import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';

export type TestKind = 'unit tests' | 'screen tests' | 'flows' | 'simulated phone';

/** Every file of tests or flows, also one that is not yet added to git. */
export function listTestFiles(): string[] {
  const args = ['ls-files', '-co', '--exclude-standard', '*.test.ts', '*.test.tsx', '*.flow.ts', '*.phone.ts'];
  return execFileSync('git', args, { encoding: 'utf8' }).split('\n').filter(existsSync);
}

export function kindOfTest(file: string): TestKind {
  if (file.endsWith('.flow.ts')) return 'flows';
  if (file.endsWith('.phone.ts')) return 'simulated phone';
  return /\.(test\.tsx|browser\.test\.ts)$/.test(file) ? 'screen tests' : 'unit tests';
}

/** The files whose path holds one of the words, in any case, and the words that no path holds. */
export function matchTests({ words, files }: { words: string[]; files: string[] }) {
  const holds = (file: string, word: string) => file.toLowerCase().includes(word.toLowerCase());
  return {
    matched: files.filter((file) => words.some((word) => holds(file, word))),
    idleWords: words.filter((word) => !files.some((file) => holds(file, word))),
  };
}
