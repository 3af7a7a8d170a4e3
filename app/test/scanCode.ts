import { page } from 'vitest/browser';
import { QRScannerSelectorsIDs } from '~/screens/QRScanner/testIds';

/** Hands the open scanner a code. A browser has no camera, so it is pasted. */
export async function scanCode(text: string): Promise<void> {
  await page.getByTestId(QRScannerSelectorsIDs.PASTE_FIELD).fill(text);
  await page.getByTestId(QRScannerSelectorsIDs.CONTINUE_BUTTON).click();
}
