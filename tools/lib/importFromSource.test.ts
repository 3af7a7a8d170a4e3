import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { transformSync } from '@babel/core';
import { expect, it, onTestFinished } from 'vitest';

const SOURCE = `
  import { getEventSelector, keccak256 as hash, parseAbi } from 'viem';
  import { isHex } from 'viem/utils';
  export { erc20Abi as tokenAbi } from 'viem';
  export const used = { getEventSelector, hash, parseAbi, isHex };
`;

it('gives what the doors of viem give, without entering them', async () => {
  mkdirSync('.cache', { recursive: true });
  const folder = mkdtempSync(resolve('.cache', 'imports-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const filename = join(folder, 'sample.mjs');
  const plugins = [resolve('tools/lib/importFromSource.cjs')];
  const code = transformSync(SOURCE, { filename, plugins, configFile: false })?.code ?? '';
  writeFileSync(filename, code);

  const { used, tokenAbi } = await import(filename);
  // By its path: under its name, tests get a bundled copy.
  const viem = await import(resolve('node_modules/viem/_esm/index.js'));

  expect(code).not.toMatch(/from ['"]viem/);
  expect(tokenAbi).toBe(viem.erc20Abi);
  const { getEventSelector, keccak256: hash, parseAbi, isHex } = viem;
  expect(used).toEqual({ getEventSelector, hash, parseAbi, isHex });
});
