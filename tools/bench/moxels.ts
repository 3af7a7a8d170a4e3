/*
 * Bundles the measurements that run in a page, loads them into an empty page in Chromium and calls
 * them from Node. Each round starts a bare frame first and then a whole Moxel, so that both see a
 * similar load. The medians of the two series form one measure, and the browser is closed even
 * when a round fails.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { buildMoxel } from 'local-world';
import { chromium } from 'playwright-core';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { type Measure, median } from './measure';

const ROUNDS = 15;

type Inside = { measureBare(script: string): Promise<number>; measureMoxel(source: string): Promise<number> };

/** Compares the time until a stopped Moxel answers with that of a frame that does nothing but lock itself down. */
export async function measureMoxels(): Promise<Measure[]> {
  // The bundle stays in memory, and its format lets it run as an ordinary script tag.
  const { outputFiles } = await build({
    entryPoints: [fileURLToPath(new URL('./insideMoxels.ts', import.meta.url))],
    bundle: true,
    write: false,
    format: 'iife',
    target: 'es2022',
    define: { __DEV__: 'false' },
  });
  // Finds the package through its package.json and swaps the end of that path for the built
  // script.
  const lockdownScript = readFileSync(
    createRequire(import.meta.url)
      .resolve('ses/package.json')
      .replace(/package\.json$/, 'dist/ses.umd.min.js'),
    'utf8',
  );
  const { sourceCode } = await buildMoxel('example');
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  try {
    const page = await browser.newPage();
    // The route must exist before the page opens, because it answers this address itself and no
    // server runs.
    await page.route('http://localhost/', (route) =>
      route.fulfill({ contentType: 'text/html', body: '<body></body>' }),
    );
    await page.goto('http://localhost/');
    await page.addScriptTag({ content: outputFiles[0]!.text });
    const [bare, whole]: [number[], number[]] = [[], []];
    for (let round = 0; round < ROUNDS; round += 1) {
      // The script travels as an argument, since a function sent to the page cannot see variables
      // of this module.
      bare.push(await page.evaluate((script) => (globalThis as never as Inside).measureBare(script), lockdownScript));
      whole.push(await page.evaluate((source) => (globalThis as never as Inside).measureMoxel(source), sourceCode));
    }
    return [
      { name: 'first answer of a stopped Moxel', unit: 'ms', value: median(whole), bare: median(bare), aim: 1.5 },
    ];
  } finally {
    await browser.close();
  }
}
