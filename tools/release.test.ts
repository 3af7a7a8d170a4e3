import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, it } from 'vitest';
import { importsOf } from './borders';

const ROOT = fileURLToPath(new URL('..', import.meta.url));
const CODE = ['.ts', '.tsx', '/index.ts', '/index.tsx'];
/** What the bundler looks for first in a production build. */
const IN_PLACE = ['.production.ts', '/index.production.ts'];

/** Every file of our own code that a bundle for phones holds. */
function findBundledFiles(endings: string[]): string[] {
  const files = new Set(['index.ts']);
  for (const file of files) {
    for (const { specifier, isType } of importsOf(readFileSync(join(ROOT, file), 'utf8'))) {
      const path = specifier.startsWith('.')
        ? join(dirname(file), specifier)
        : specifier.replace(/^~\//, 'app/').replace(/^@nembra\/(.*)/, 'packages/$1/src/index');
      const found = endings.map((ending) => path + ending).find((name) => existsSync(join(ROOT, name)));
      if (found && !isType) files.add(found);
    }
  }
  return [...files];
}

it("a release has nothing that is meant for the app's developers and its tests", () => {
  const isForDevelopers = (file: string) =>
    /\/(developer|TestMode)\/|\/environment\.ts$/.test(file) && !/\.production\.ts$|\/testIds\.ts$/.test(file);
  expect(findBundledFiles(CODE).filter(isForDevelopers).length).toBeGreaterThan(20);
  expect(findBundledFiles([...IN_PLACE, ...CODE]).filter(isForDevelopers)).toEqual([]);
});
