/*
 * Receives wallets from another device in three steps: scan hands the link to the scanner,
 * readCode gives the code to compare, and import accepts.
 */
import type { Page } from 'playwright-core';
import { AddDeviceToWalletTestIds as IDs } from '~/components/UI/AddDevice/testIds';
import { scannerScreen } from './scanner';

/** The screen that receives the wallets of another device. */
export function addDeviceScreen(page: Page) {
  return {
    async scan(link: string): Promise<void> {
      await page.getByTestId(IDs.SCAN_QR_CODE_BUTTON).click();
      await scannerScreen(page).paste(link);
    },
    // Drops whatever is not a digit, so "123 456" is returned as "123456".
    readCode: async () => (await page.getByTestId(IDs.VERIFICATION_CODE).innerText()).replace(/\D/g, ''),
    import: () => page.getByTestId(IDs.IMPORT_BUTTON).click(),
  };
}
