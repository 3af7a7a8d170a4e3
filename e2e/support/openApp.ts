import { type LocalWorld, startLocalWorld, type TestWallet } from 'local-world';
import { type Browser, chromium, type Page } from 'playwright-core';
import { expect, inject, onTestFinished } from 'vitest';
import { filesOfWallet } from '~/test/filesOfWallet';
import { CHROMIUM_ARGS, ensureChromium } from '../../tools/lib/chromium';
import { serveApp } from '../../tools/lib/serve';
import { CLOCK_FAST_MS, moveClock } from '../../tools/test/moveClock';
import { WAIT_MS } from '../../tools/test/timeouts';
import { loginScreen } from '../drivers/login';
import { writePhoneFiles } from './phone';

let browser: Promise<Browser> | undefined;

export type Stage = {
  world: LocalWorld;
  /** Opens the app on another simulated phone, with its own storage. */
  openPhone(options?: PhoneOptions): Promise<Page>;
};

export type PhoneOptions = {
  colorScheme?: 'light' | 'dark';
  locale?: string;
  reducedMotion?: 'reduce';
  /** The wallet that the phone already has. It is unlocked on the login screen. */
  wallet?: TestWallet;
  /** Leaves the wallet locked. */
  isLocked?: boolean;
  /** More files on the phone's disk. They replace the wallet's files with the same names. */
  files?: Record<string, string>;
  /** The data in the storage of the first versions, by key. */
  older?: Record<string, string>;
  /** How far the phone's clock is ahead. */
  clockFastMs?: number;
  /** Starts the app in its test mode, in which it takes commands from this port. */
  commandQueuePort?: number;
};

/** Starts local back ends for this flow alone, and serves the built app with them. Both end with the test. */
export async function setStage(): Promise<Stage> {
  const world = await startLocalWorld({});
  const app = await serveApp({ folder: inject('appFolder'), worldUrl: world.url });
  browser ??= chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  const running = await browser;
  onTestFinished(async () => {
    await app.stop();
    await world.stop();
  });
  return {
    world,
    openPhone: async ({
      colorScheme = 'light',
      locale = 'en-US',
      reducedMotion,
      wallet,
      isLocked,
      files,
      older,
      clockFastMs = CLOCK_FAST_MS,
      commandQueuePort,
    } = {}) => {
      const phone = await running.newContext({
        viewport: { width: 412, height: 915 },
        deviceScaleFactor: 2,
        colorScheme,
        locale,
        reducedMotion,
      });
      phone.setDefaultTimeout(WAIT_MS);
      const lostActions: string[] = [];
      phone.on('console', (message) => {
        if (message.text().startsWith('No navigator takes')) lostActions.push(message.text());
      });
      onTestFinished(async ({ task }) => {
        if (task.result?.state === 'fail') await tellWhatIsShown(phone.pages());
        await phone.close();
        expect(lostActions, 'presses that led nowhere').toEqual([]);
      });
      if (commandQueuePort)
        await phone.addInitScript(`globalThis.testMode = { commandQueuePort: ${commandQueuePort} }`);
      if (clockFastMs) await phone.addInitScript(moveClock, clockFastMs);
      const page = await phone.newPage();
      if (wallet || files)
        await writePhoneFiles(page, app.url, { ...(wallet && (await filesOfWallet(wallet))), ...files });
      if (older) await writePhoneFiles(page, app.url, older, 'older');
      await page.goto(app.url);
      if (wallet && !isLocked) await loginScreen(page).unlock(wallet.password);
      return page;
    },
  };
}

/** Logs the texts on the phone, because a time-out names only the missing element. */
async function tellWhatIsShown(pages: readonly Page[]): Promise<void> {
  for (const page of pages) {
    const text = await page.locator('body').innerText().catch(String);
    console.log(`The phone showed, at ${page.url()}:\n${text}`);
  }
}
