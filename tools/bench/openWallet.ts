import type { TestWallet } from 'local-world';
import type { Browser, Page } from 'playwright-core';
import { WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';
import { filesOfWallet } from '~/test/filesOfWallet';
import { loginScreen } from '../../e2e/drivers/login';
import { writePhoneFiles } from '../../e2e/support/phone';

/** Opens a page in which functions of these files can run. */
export async function newPhone(browser: Browser): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 412, height: 915 } });
  // The compiler names inner functions through a helper that the page does not have.
  await page.addInitScript('globalThis.__name = (named) => named');
  return page;
}

/** Opens the app with a wallet on the phone's disk, and logs in. */
export async function openWallet(
  page: Page,
  url: string,
  { wallet, files }: { wallet: TestWallet; files?: Record<string, string> },
): Promise<void> {
  await writePhoneFiles(page, url, { ...(await filesOfWallet(wallet)), ...files });
  await page.goto(url);
  await loginScreen(page).unlock(wallet.password);
}

/**
 * Unlocks on the login screen. Returns the milliseconds from the press until this many tokens are drawn and
 * `isComplete` is true, by the page's own clock. Outside of the page, a press seems to end earlier or later than it
 * does.
 */
export async function timeUnlock(
  page: Page,
  { password, rows, isComplete = 'true' }: { password: string; rows: number; isComplete?: string },
): Promise<number> {
  await page.evaluate('addEventListener("click", () => { globalThis.pressedAt = performance.now(); }, true)');
  await loginScreen(page).submit(password);
  const tokens = `[data-testid="${WalletViewSelectorsIDs.WALLET_SCROLL_VIEW}"] [data-testid^="asset-"]`;
  const drawn = await page.waitForFunction(
    `document.querySelectorAll('${tokens}').length >= ${rows} && ${isComplete} && performance.now() - pressedAt`,
  );
  return (await drawn.jsonValue()) as number;
}
