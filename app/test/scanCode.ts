import { page } from 'vitest/browser';
import { QRScannerSelectorsIDs } from '~/screens/QRScanner/testIds';

/** Enters a code in the open scanner. It is pasted, because a browser has no camera. */
export async function scanCode(text: string): Promise<void> {
  await page.getByTestId(QRScannerSelectorsIDs.PASTE_FIELD).fill(text);
  await page.getByTestId(QRScannerSelectorsIDs.CONTINUE_BUTTON).click();
}
