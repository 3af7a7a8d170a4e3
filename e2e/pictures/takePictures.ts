import { mkdirSync, writeFileSync } from 'node:fs';
import { testWallets } from 'local-world';
import type { Page } from 'playwright-core';
import { it } from 'vitest';
import { homeScreen } from '../drivers/home';
import { perpsScreens } from '../drivers/perps';
import { swapScreen } from '../drivers/swap';
import { setStage } from '../support/openApp';
import { preparePayment } from '../support/pay';

const FOLDER = 'docs/images';
/** Prices, charts and token pictures arrive after the screen itself. */
const SETTLE_MS = 5000;

/** A border, so that white screens are visible on a white page. */
const EDGE =
  'html::after { content: ""; position: fixed; inset: 0; border: 1px solid #d8dbe2; pointer-events: none; z-index: 9 }';

const payee = testWallets.manyAccounts.addresses[1] as string;

/** How each picture's screen is reached from the home. */
const screens: Record<string, (page: Page) => Promise<unknown>> = {
  home: (page) => page.getByRole('button', { name: 'Close' }).first().click(),
  confirm: (page) => preparePayment(page, { symbol: 'ETH', amount: '0.25', to: payee }),
  async swap(page) {
    await homeScreen(page).press('SWAP_BUTTON');
    await swapScreen(page).type('0.5');
    await swapScreen(page).review();
  },
  async perps(page) {
    await homeScreen(page).press('PERPS_BUTTON');
    await perpsScreens(page).row('ETH').click();
  },
};

it.each(Object.entries(screens))('%s', async (name, open) => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet: testWallets.funded });
  page.setDefaultTimeout(60_000);
  await homeScreen(page).row('ETH').waitFor();
  await open(page);
  await page.waitForTimeout(SETTLE_MS);
  await page.addStyleTag({ content: EDGE });
  mkdirSync(FOLDER, { recursive: true });
  writeFileSync(`${FOLDER}/${name}.webp`, await takePicture(page));
});

/** Takes a WebP picture, which is a third of the size of a PNG. */
async function takePicture(page: Page): Promise<Buffer> {
  const chrome = await page.context().newCDPSession(page);
  const { data } = await chrome.send('Page.captureScreenshot', { format: 'webp', quality: 80 });
  return Buffer.from(data, 'base64');
}
