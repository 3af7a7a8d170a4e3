/*
 * Bundles the sandbox script anew and compares it with the written file.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { describeSandboxScript, SANDBOX_SCRIPT_FILE } from './write-moxel-sandbox';

it('the written script is that of the current sources', async () => {
  // Only a boolean reaches `expect`, so a failure doesn't print both bundles.
  const isCurrent = readFileSync(SANDBOX_SCRIPT_FILE, 'utf8') === (await describeSandboxScript());
  expect(isCurrent, 'The written copy is old. Run: npx tsx tools/write-moxel-sandbox.ts').toBe(true);
});
