import { dirname } from 'node:path/posix';

/**
 * For each changed file, the tests of the closest folder around it that has any. Following the imports instead would
 * pick every test that starts the whole app.
 */
export function findNearestTests({ changed, tests }: { changed: string[]; tests: string[] }): string[] {
  const nearest = changed.flatMap((file) => (tests.includes(file) ? [file] : testsAround(dirname(file), tests)));
  return [...new Set(nearest)];
}

function testsAround(folder: string, tests: string[]): string[] {
  const isFolder = folder.includes('/');
  const found = tests.filter((test) => (isFolder ? test.startsWith(`${folder}/`) : dirname(test) === folder));
  // Don't look above `app/components/UI/Menu`, `app/screens/Menu` or `packages/primitives/src`, where other features
  // begin.
  const depth = folder.startsWith('app/components/') ? 4 : 3;
  return found.length > 0 || folder.split('/').length <= depth ? found : testsAround(dirname(folder), tests);
}
