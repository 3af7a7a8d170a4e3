import type { TestWallet } from 'local-world';
import type { Browser, Page } from 'playwright-core';
import { filesOfWallet } from '~/test/filesOfWallet';
import { loginScreen } from '../../e2e/drivers/login';
import { writePhoneFiles } from '../../e2e/support/phone';

/** A phone in which functions of these files can run. */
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
