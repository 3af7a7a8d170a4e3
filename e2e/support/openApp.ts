import { type LocalWorld, startLocalWorld } from 'local-world';
import { type Browser, chromium, type Page } from 'playwright-core';
import { inject, onTestFinished } from 'vitest';
import { CHROMIUM_ARGS, ensureChromium } from '../../tools/lib/chromium';
import { serveApp } from '../../tools/lib/serve';

let browser: Promise<Browser> | undefined;

export type Stage = {
  world: LocalWorld;
  /** Opens the wallet on another phone: its storage is its own. */
  openPhone(options?: PhoneOptions): Promise<Page>;
};

export type PhoneOptions = { colorScheme?: 'light' | 'dark'; locale?: string };

/** A local world of this flow's own with the built app in front of it; all of it ends with the test. */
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
    openPhone: async ({ colorScheme = 'light', locale = 'en-US' } = {}) => {
      const phone = await running.newContext({
        viewport: { width: 412, height: 915 },
        deviceScaleFactor: 2,
        colorScheme,
        locale,
      });
      phone.setDefaultTimeout(15_000);
      onTestFinished(() => phone.close());
      const page = await phone.newPage();
      await page.goto(app.url);
      return page;
    },
  };
}
