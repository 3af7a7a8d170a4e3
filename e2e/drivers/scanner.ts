/*
 * Drives the QR scanner without a camera: text is put in its paste field and sent on with the
 * continue button.
 */
import type { Page } from 'playwright-core';
import { QRScannerSelectorsIDs as IDs } from '~/screens/QRScanner/testIds';

export function scannerScreen(page: Page) {
  return {
    waitFor: () => page.getByTestId(IDs.CONTAINER).waitFor(),
    async paste(text: string): Promise<void> {
      await page.getByTestId(IDs.PASTE_FIELD).fill(text);
      await page.getByTestId(IDs.CONTINUE_BUTTON).click();
    },
  };
}
