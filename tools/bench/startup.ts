import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { bundle } from '../lib/bundle';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { type Measure, median } from './measure';

const ROUNDS = 7;

/** How the app starts, beside a bare app of the same runtime on the same machine. */
export async function measureStartup(): Promise<Measure[]> {
  const projects = { wallet: '.', bare: 'tools/bare-app' };
  const web = { wallet: await built('web', projects.wallet), bare: await built('web', projects.bare) };
  const android = { wallet: await built('android', projects.wallet), bare: await built('android', projects.bare) };
  const start = { wallet: await measurePage(web.wallet), bare: await measurePage(web.bare) };
  return [
    { name: 'time to the first answered press', unit: 'ms', value: start.wallet.ms, bare: start.bare.ms, aim: 1.3 },
    { name: 'memory after start', unit: 'MB', value: start.wallet.megabytes, bare: start.bare.megabytes },
    { name: 'web bundle', unit: 'KB', value: sizeOf(web.wallet, '.js'), bare: sizeOf(web.bare, '.js') },
    { name: 'Android bytecode', unit: 'KB', value: sizeOf(android.wallet, '.hbc'), bare: sizeOf(android.bare, '.hbc') },
  ];
}

export async function built(platform: 'web' | 'android', project: string): Promise<string> {
  const { folder, exitCode, output } = await bundle({ platform, project });
  if (exitCode !== 0) throw new Error(`${platform} bundle of ${project} failed:\n${output}`);
  return folder;
}

async function measurePage(folder: string): Promise<{ ms: number; megabytes: number }> {
  const server = await serveApp({ folder });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  const rounds: { ms: number; megabytes: number }[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const page = await browser.newPage({ viewport: { width: 412, height: 915 } });
    // The compiler names inner functions through a helper that the page does not have.
    await page.addInitScript('globalThis.__name = (named) => named');
    await page.goto(server.url, { waitUntil: 'commit' });
    const ms = await page.evaluate(pressUntilAnswered);
    const megabytes = await page.evaluate(
      () => (performance as unknown as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize / 2 ** 20,
    );
    rounds.push({ ms, megabytes });
    await page.close();
  }
  await browser.close();
  await server.stop();
  return { ms: median(rounds.map(({ ms }) => ms)), megabytes: median(rounds.map(({ megabytes }) => megabytes)) };
}

/** Runs in the page: presses the first thing that can be pressed until the page changes, and tells when that was. */
function pressUntilAnswered(): Promise<number> {
  return new Promise((resolve) => {
    const tick = () => {
      const target = document.querySelector<HTMLElement>('#root [role="button"], #root [tabindex="0"]');
      if (!target) return void requestAnimationFrame(tick);
      const observer = new MutationObserver(() => {
        observer.disconnect();
        resolve(performance.now());
      });
      observer.observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true });
      target.click();
    };
    tick();
  });
}

function sizeOf(folder: string, extension: string): number {
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith(extension));
  return names.reduce((sum, name) => sum + statSync(join(folder, name)).size, 0) / 1024;
}
