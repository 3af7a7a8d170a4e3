/*
 * Runs the mends on copies of the installed files in a temporary folder, so that `node_modules`
 * stays as it is. `copyLibraries` gives each test its own folder and a reader for it. The results
 * are judged by the text of the sources; nothing is compiled.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';

const { MENDS, mendLibraries } = createRequire(import.meta.url)('./mendLibraries.cjs');
/**
 * The names follow the order of `MENDS`. The last entry has no name here, as it mends the same
 * file as `webView`.
 */
const [keychain, webView, webViewSettings, webViewFiles]: { file: string }[] = MENDS;

function copyLibraries() {
  const folder = mkdtempSync(join(tmpdir(), 'libraries-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  for (const { file } of MENDS) cpSync(join('node_modules', file), join(folder, file));
  const read = ({ file }: { file: string } = { file: '' }) => readFileSync(join(folder, file), 'utf8');
  return { folder, read };
}

it('mends the libraries that are installed, once: no page gets the camera unasked', () => {
  const { folder, read } = copyLibraries();
  mendLibraries(folder);
  const [, asks = ''] = read(webView).split('void onPermissionRequest(');
  expect(asks.indexOf('AlertDialog')).toBeGreaterThan(0);
  // In the text after the method's head, the dialog must come before the first grant.
  expect(asks.indexOf('AlertDialog')).toBeLessThan(asks.indexOf('request.grant('));
  expect(read(keychain)).not.toContain('e.message!!');
  expect(read(webViewSettings).match(/setSupportMultipleWindows\(.+\)/g)).toEqual([
    'setSupportMultipleWindows(true)',
    'setSupportMultipleWindows(value || !isSafeWithOneWindow)',
  ]);
  // The app hears of each prompt before the phone covers it.
  const reportsOf = (source: string) =>
    source.match(/"pageQuestion", \w+|\.(startActivityForResult|requestPermissions)\(/g);
  const [opens, ends] = ['"pageQuestion", true', '"pageQuestion", false'];
  // The order is that of the lines in the file, not of running: the end of a prompt is handled
  // above the code that opens one.
  expect(reportsOf(read(webViewFiles))).toEqual([
    ends,
    ...[opens, '.startActivityForResult('],
    ...[opens, '.startActivityForResult('],
    expect.stringContaining('requestPermissions'),
  ]);
  expect(reportsOf(read(webView))).toEqual([opens, '.requestPermissions(', ends]);
  const mended = read(webView);
  // Builds repeat the mends over the same files, so a second run must change nothing.
  mendLibraries(folder);
  expect(read(webView)).toBe(mended);
});

it('fails where a library has changed under its mend', () => {
  const { folder } = copyLibraries();
  // This text lacks the head that the camera mend looks for, so it stays unmended and the check
  // after the mend throws.
  writeFileSync(join(folder, webView?.file ?? ''), 'another version');
  expect(() => mendLibraries(folder)).toThrow('no longer fits');
});
