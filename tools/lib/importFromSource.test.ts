/*
 * Transforms a small module with the plugin, then runs the result in Node to compare each import
 * with what viem itself exports.
 */
import { execFileSync } from 'node:child_process';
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

/**
 * Added after the transform, so its own import of viem stays whole. The module imports itself to
 * reach `tokenAbi`, which a re-export doesn't bring into scope. `hash` and `tokenAbi` get their
 * viem names back for the lookup.
 */
const COMPARISON = `
  const viem = await import('viem');
  import { tokenAbi as handedOn } from './sample.mjs';
  const { hash: keccak256, ...others } = used;
  const pairs = { ...others, keccak256, erc20Abi: handedOn };
  console.log(Object.entries(pairs).map(([name, value]) => value !== undefined && value === viem[name]).join());
`;

it('gives the same exports as the entry files of viem, without running them', () => {
  mkdirSync('.cache', { recursive: true });
  // Inside the checkout, so that Node finds `node_modules` in a folder above.
  const folder = mkdtempSync(resolve('.cache', 'imports-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const filename = join(folder, 'sample.mjs');
  const plugins = [resolve('tools/lib/importFromSource.cjs')];
  const code = transformSync(SOURCE, { filename, plugins, configFile: false })?.code ?? '';
  writeFileSync(filename, code + COMPARISON);

  // No import from an entry file may be left, or equal values would prove nothing.
  expect(code).not.toMatch(/from ['"]viem/);
  // In plain Node, since tests get a bundled copy of the library.
  expect(execFileSync(process.execPath, [filename], { encoding: 'utf8' }).trim()).toBe('true,true,true,true,true');
});
