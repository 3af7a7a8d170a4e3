import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { type Browser, chromium } from 'playwright-core';
import { bundle } from '../lib/bundle';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { type Measure, median } from './measure';

const ROUNDS = 7;

type Pair<Value> = { wallet: Value; bare: Value };
type Start = { ms: number; busyMs: number; megabytes: number };

/** How the app starts, beside a bare app of the same runtime on the same machine. */
export async function measureStartup(): Promise<Measure[]> {
  const projects = { wallet: '.', bare: 'tools/bare-app' };
  const web = { wallet: await built('web', projects.wallet), bare: await built('web', projects.bare) };
  const android = { wallet: await built('android', projects.wallet), bare: await built('android', projects.bare) };
  const starts = await measureStarts(web);
  const compare = (name: keyof Start) => ({
    value: median(starts.wallet.map((start) => start[name])),
    bare: median(starts.bare.map((start) => start[name])),
  });
  const sizes = (folders: Pair<string>, list: (folder: string) => string[]) => ({
    value: sizeOf(folders.wallet, list(folders.wallet)),
    bare: sizeOf(folders.bare, list(folders.bare)),
  });
  return [
    { name: 'time to the first answered press', unit: 'ms', ...compare('ms'), aim: 1.3 },
    { name: 'work of the main thread until then', unit: 'ms', ...compare('busyMs') },
    { name: 'memory after start', unit: 'MB', ...compare('megabytes') },
    { name: 'web bundle, as loaded at start', unit: 'KB', ...sizes(web, scriptsOfPage) },
    { name: 'web bundle, with all loaded later', unit: 'KB', ...sizes(web, filesEndingIn('.js')) },
    { name: 'Android bytecode', unit: 'KB', ...sizes(android, filesEndingIn('.hbc')) },
  ];
}

export async function built(platform: 'web' | 'android', project: string): Promise<string> {
  const { folder, exitCode, output } = await bundle({ platform, project });
  if (exitCode !== 0) throw new Error(`${platform} bundle of ${project} failed:\n${output}`);
  return folder;
}

/** The two take turns, so that whatever else the machine does slows them alike. */
async function measureStarts(folders: Pair<string>): Promise<Pair<Start[]>> {
  const [wallet, bare] = await Promise.all([serveApp({ folder: folders.wallet }), serveApp({ folder: folders.bare })]);
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  const starts: Pair<Start[]> = { wallet: [], bare: [] };
  try {
    for (let round = 0; round < ROUNDS; round++) {
      starts.wallet.push(await measureStart(browser, wallet.url));
      starts.bare.push(await measureStart(browser, bare.url));
    }
  } finally {
    await Promise.all([browser.close(), wallet.stop(), bare.stop()]);
  }
  return starts;
}

async function measureStart(browser: Browser, url: string): Promise<Start> {
  const page = await browser.newPage({ viewport: { width: 412, height: 915 } });
  // The compiler names inner functions through a helper that the page does not have.
  await page.addInitScript('globalThis.__name = (named) => named');
  const devTools = await page.context().newCDPSession(page);
  // The thread's own clock stands still while other programs have the processor.
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  await page.goto(url, { waitUntil: 'commit' });
  const ms = await page.evaluate(pressUntilAnswered);
  const { metrics } = await devTools.send('Performance.getMetrics');
  const busySeconds = metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN;
  await devTools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devTools.send('Runtime.getHeapUsage');
  await page.close();
  return { ms, busyMs: busySeconds * 1000, megabytes: usedSize / 2 ** 20 };
}

/** Runs in the page: presses the first thing that can be pressed, and tells when the page has answered. */
function pressUntilAnswered(): Promise<number> {
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new Error('The page has not answered a press')), 60_000);
    const tick = () => {
      const target = document.querySelector<HTMLElement>('#root [role="button"], #root [tabindex="0"]');
      if (!target) return void requestAnimationFrame(tick);
      // Only other words are an answer: an animation changes the page whether the press was heard or not.
      const words = document.body.textContent;
      const observer = new MutationObserver(() => {
        if (document.body.textContent === words) return;
        observer.disconnect();
        resolve(performance.now());
      });
      observer.observe(document.body, { subtree: true, childList: true, characterData: true });
      target.click();
    };
    tick();
  });
}

function scriptsOfPage(folder: string): string[] {
  return readFileSync(join(folder, 'index.html'), 'utf8').match(/(?<=<script src=")[^"]+/g) ?? [];
}

function filesEndingIn(extension: string) {
  return (folder: string) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith(extension));
}

function sizeOf(folder: string, names: string[]): number {
  return names.reduce((sum, name) => sum + statSync(join(folder, name)).size, 0) / 1024;
}
