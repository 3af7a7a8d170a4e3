/*
 * Searches the sources that run on the phone for uses of features it lacks, with one test for each
 * entry of `GAPS`. The search is by text alone, so a match in a comment or a string counts too.
 * Entries can complete each other: `Intl.PluralRules` fails the first one, while
 * `Intl.NumberFormat(` passes that and is caught by a later one, except in the file that its `but`
 * names.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';

/** Features that Node, Chromium and the types have and the phone lacks: no other test would notice. */
const GAPS = [
  { lacks: 'Intl beyond numbers, dates and sorting', use: /\bIntl\.(?!NumberFormat|DateTimeFormat|Collator)\w+/ },
  { lacks: 'ranges and parts of a format', use: /\.format(Range|ToParts)\w*\(/ },
  { lacks: 'the newer options of a number format', use: /\b(roundingIncrement|roundingPriority|trailingZeroDisplay):/ },
  { lacks: 'toSorted', use: /\.toSorted\(/ },
  { lacks: 'WebAssembly', use: /(?<!\.)\bWebAssembly\.|\.wasm['"]/ },
  { lacks: 'grouping', use: /\b(Object|Map)\.groupBy\b/ },
  {
    lacks: 'the helpers of iterators',
    use: /\bIterator\.\w|\.((keys|values|entries)\(\)|matchAll\((?:[^()\n]|\([^()\n]*\))*\))\s*\.(map|filter|take|drop|flatMap|reduce|toArray|forEach|some|every|find)\(/,
  },
  { lacks: 'disposal', use: /\bSymbol\.(dispose|asyncDispose)\b|^\s*(await )?using \w+ =/m },
  { lacks: 'FinalizationRegistry', use: /\bFinalizationRegistry\b/ },
  {
    lacks: 'exact digits and narrow symbols without `getIntlNumberFormatter`',
    use: /\bIntl\.NumberFormat\(|\.toLocaleString\(/,
    but: /packages\/primitives\/src\/createNumberFormatter\.ts$/,
  },
  { lacks: 'the newer helpers of Promise and Array', use: /\b(Promise\.(withResolvers|try)|Array\.fromAsync)\b/ },
  {
    lacks: 'a lost connection that is a `TypeError` in place of a `ConnectionLostError`',
    use: /instanceof TypeError\b/,
    but: /packages\/controller-host\/src\/http\.ts$/,
  },
  {
    lacks: 'the right time: what a service lets run out is held against `correctedNow()`',
    use: /\bDate\.parse\([^\n]*[<>]=? Date\.now\(\)|\b([dD]eadline|validTo|exp)\b[^\n]*\bDate\.now\(\)|\bDate\.now\(\)[^\n]*\b(deadline|validTo)\b/,
    // These deadlines are set by the wallet itself, for a copied secret and a one-time code.
    but: /\/(ClipboardHelper\.ts|SDKConnectV2OtpModal\.tsx)$/,
  },
  { lacks: 'the reason of an abort', use: /\.throwIfAborted\(|\bsignal\??\.reason\b/ },
  { lacks: "Node's Buffer", use: /\bBuffer\.(from|alloc|concat|isBuffer)\(/ },
  { lacks: "a browser's storage", use: /\b(localStorage|sessionStorage|indexedDB)\./ },
];

/**
 * Git lists tracked files and new ones that are not ignored. It still lists a tracked file that
 * has been deleted, which `existsSync` drops before the read below would throw. The empty piece
 * after the last line break fails the test for an extension.
 */
const sources = execFileSync('git', ['ls-files', '-co', '--exclude-standard', 'app', 'packages'], { encoding: 'utf8' })
  .split('\n')
  .filter((file) => /\.tsx?$/.test(file) && existsSync(file))
  .filter((file) => !/\.(test|web)\.tsx?$|^app\/test\/|^packages\/test-kit\//.test(file))
  // These scripts run in a web view, which is a browser.
  .filter(
    (file) =>
      !/\/lightweightChartsLibrary\.ts$|^packages\/(chain-moxel|preinstalled-moxels\/src\/built)\//.test(file) &&
      !/^packages\/moxel-sandbox\/src\/(inside\/|sandboxScript)|\/page\/\w+Script\.ts$/.test(file),
  )
  .map((file) => ({ file, source: readFileSync(file, 'utf8') }));

// `but` frees a path from its own entry only; the others still apply to it. The patterns have no
// `g` flag, and must not get one: `test` would then start in one file where its last match in
// another ended, and could miss a use.
it.each(GAPS)('nothing that runs on the phone counts on $lacks', ({ use, but }) => {
  const counting = sources.filter(({ file, source }) => !but?.test(file) && use.test(source));
  // Comparing the paths with an empty list makes a failure name the files to change.
  expect(counting.map(({ file }) => file)).toEqual([]);
});
