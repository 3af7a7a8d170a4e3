/*
 * Builds the shipped Moxels anew and compares them with the files on disk.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { describePreinstalledMoxels } from './write-preinstalled-moxels';

it('the written Moxels are those of the current sources', async () => {
  const files = await describePreinstalledMoxels();
  // Stops at the first text that differs; a file that isn't there throws instead.
  const isCurrent = files.every(({ file, text }) => readFileSync(file, 'utf8') === text);
  expect(isCurrent, 'The shipped Moxels are old. Run: npx tsx tools/write-preinstalled-moxels.ts').toBe(true);
});
