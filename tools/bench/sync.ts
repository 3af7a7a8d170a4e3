/*
 * Times how long the wallet takes to unlock for the second time, for two kinds of phones that
 * differ in their stored files and in what happens between the unlocks. measureSync describes the
 * kinds, one with sync and one without. compareSecondUnlocks runs them in turns against one local
 * world, one server and one browser, and returns the two medians. Other measures can pass their
 * own pair of kinds to it.
 */
import { controlWorld, startLocalWorld } from 'local-world';
import { type Browser, chromium, type Page } from 'playwright-core';
import { writePhoneFiles } from '../../e2e/support/phone';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { importFromApp } from './importFromApp';
import { type Measure, median } from './measure';
import { timeUnlock } from './openWallet';
import { built } from './startup';

const TOKENS = 20;
const ROUNDS = 5;
const VISIT_MS = 12_000;

/** Compares the time from the password to a stored home with and without sync between phones. */
export async function measureSync(): Promise<Measure[]> {
  const compared = await compareSecondUnlocks(({ worldUrl, files }) => {
    const control = controlWorld(worldUrl);
    // Spread over the shared files below, so this entry replaces one of the same key and the rest
    // stays equal for both kinds.
    const off = { 'persist-UserStorageController': JSON.stringify({ isBackupAndSyncEnabled: false }) };
    // Both kinds of visits last equally long.
    return {
      on: {
        files,
        // All rounds share one world. Requests left from an earlier round would make waitForSync
        // see a count above zero before this phone has sent anything.
        prepare: () => control.forgetRequests('user-storage'),
        visit: async (page) => {
          // The clock starts before the wait for the sync, so the time of the sync is part of the
          // visit and not added to it.
          const leave = page.waitForTimeout(VISIT_MS);
          await waitForSync(page, async () => (await control.readRequests('user-storage')).length);
          await leave;
        },
      },
      off: { files: { ...files, ...off }, visit: (page) => page.waitForTimeout(VISIT_MS) },
    };
  });
  // `value` is the time with sync and `bare` the time without. With an aim of 1.1, 1050 ms against
  // 1000 ms is within it, and 1150 ms is not.
  return [{ name: 'unlock to a remembered home, synced', unit: 'ms', ...compared, aim: 1.1 }];
}

type Kind = {
  files: Record<string, string>;
  prepare?(): Promise<unknown>;
  /** What happens between the first unlock and the second. */
  visit(page: Page): Promise<void>;
};

/**
 * Measures the second unlock of two kinds of phones, in turns. The first unlock creates the data that later ones find.
 */
export async function compareSecondUnlocks(
  describe: (given: { worldUrl: string; files: Record<string, string> }) => { on: Kind; off: Kind },
): Promise<{ value: number; bare: number }> {
  const { filesWithTokens, wallet } = await importFromApp<typeof import('./insideHome')>('./tools/bench/insideHome.ts');
  const world = await startLocalWorld({ blocks: 'instant' });
  const app = await serveApp({ folder: await built('web', '.'), worldUrl: world.url });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  // Called once, after the world has started, because a kind may need its address. Both kinds get
  // the same files.
  const kinds = describe({ worldUrl: world.url, files: await filesWithTokens(TOKENS) });
  const times: { on: number[]; off: number[] } = { on: [], off: [] };
  try {
    for (let round = 0; round < ROUNDS; round++) {
      for (const kind of ['on', 'off'] as const) {
        times[kind].push(await measureSecondUnlock(browser, app.url, wallet.password, kinds[kind]));
      }
    }
  } finally {
    await Promise.all([browser.close(), app.stop(), world.stop()]);
  }
  return { value: median(times.on), bare: median(times.off) };
}

async function measureSecondUnlock(browser: Browser, url: string, password: string, { files, prepare, visit }: Kind) {
  await prepare?.();
  // A page made directly by the browser has a context of its own, so no storage passes from one
  // round to the next. Both unlocks share this page, and so its storage.
  const page = await browser.newPage({ viewport: { width: 412, height: 915 } });
  // Loading the page again drops what the app held in memory, so the second unlock has to begin
  // from what was stored.
  const unlock = async () => {
    await page.goto(url);
    return timeUnlock(page, { password, rows: 5 });
  };
  await writePhoneFiles(page, url, files);
  await unlock();
  await visit(page);
  const ms = await unlock();
  await page.close();
  return ms;
}

/** Waits until a sync sends no more requests. One without changes sends few. */
async function waitForSync(page: Page, countRequests: () => Promise<number>): Promise<void> {
  // Looks every half second, at most 30 times. Counts of 0, 3, 5, 5 end the wait at the fourth
  // look. Two zeros in a row do not, because then the sync has not begun.
  for (let looks = 0, before = 0; looks < 30; looks++) {
    await page.waitForTimeout(500);
    const count = await countRequests();
    if (count > 0 && count === before) return;
    before = count;
  }
  throw new Error('The wallet was not synced');
}
