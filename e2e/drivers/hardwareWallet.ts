/*
 * Adds hardware wallets and answers their signing requests, with the phone's camera simulated
 * through setPhone. Both ways of adding share connect, which starts from the home's account
 * picker, and addFirstAccount, which returns to the home. QR codes are passed in by the caller, in
 * the order in which the device would show them; answer is for a later request that shows a code
 * to scan.
 */
import type { Page } from 'playwright-core';
import { ConnectLedgerSelectorsIDs as Ledger } from '~/components/UI/HardwareWallet/ledger/testIds';
import {
  AccountSelectorSelectorsIDs as Accounts,
  ConnectQRHardwareSelectorsIDs as Pairing,
  QrSigningSelectorsIDs as Qr,
  HwQrScannerSelectorsIDs as Scanner,
} from '~/components/UI/HardwareWallet/qr/testIds';
import {
  SelectHardwareWalletSelectorsIDs as Choice,
  HardwareWalletSheetTestIds as Sheet,
} from '~/components/UI/HardwareWallet/testIds';
import { strings } from '~/locales/i18n';
import { AddWalletTestIds } from '~/screens/Accounts/testIds';
import { setPhone } from '../support/phone';
import { homeScreen } from './home';

export function hardwareWallet(page: Page) {
  const press = (testId: string) => page.getByTestId(testId).click();

  // The argument is a key of the selector ids, not a test id itself. The wallet's home must be
  // showing, because the account picker is opened there.
  async function connect(device: keyof typeof Choice): Promise<void> {
    await homeScreen(page).openAccounts();
    await press(AddWalletTestIds.OPEN_BUTTON);
    await press(AddWalletTestIds.CONNECT_HARDWARE_BUTTON);
    await press(Choice[device]);
  }

  /** Ends on the home, with the account selected. */
  async function addFirstAccount(): Promise<void> {
    await page.getByRole('checkbox', { name: /^Account 1/ }).click();
    await press(Accounts.UNLOCK_BUTTON);
    // The account list has to close first, so that the close button pressed next is the one of the
    // screen below.
    await page.getByTestId(Accounts.UNLOCK_BUTTON).waitFor({ state: 'detached' });
    await page.getByRole('button', { name: strings('controls.close'), exact: true }).click();
  }

  /** Shows the device's codes to the phone's camera, one after the other. */
  async function show(codes: readonly string[]): Promise<void> {
    // Codes are shown only once the scanner is open, so that none passes before it is looking.
    await page.getByTestId(Scanner.STEP_TEXT).waitFor();
    // Each call is awaited before the next, which keeps the parts of a longer message in order.
    for (const codeInSight of codes) await setPhone(page, { codeInSight });
    await setPhone(page, { codeInSight: '' });
  }

  return {
    sheet: page.getByTestId(Sheet.SHEET),
    code: page.getByTestId(Qr.CODE),
    async addLedger(): Promise<void> {
      await connect('LEDGER_BUTTON');
      await press(Ledger.CONTINUE_BUTTON);
      // Continuing needs a device that has been found, and the search takes a moment.
      await page.getByTestId(/^device-selection-item-/).waitFor();
      await press(Sheet.CONTINUE_BUTTON);
      await addFirstAccount();
    },
    async addQrDevice(codes: readonly string[]): Promise<void> {
      // Access is set before the scanner opens; answer does not set it again.
      await setPhone(page, { cameraAccess: 'granted' });
      await connect('OTHER_QR_BUTTON');
      await press(Pairing.CONTINUE_BUTTON);
      await show(codes);
      await addFirstAccount();
    },
    async answer(codes: readonly string[]): Promise<void> {
      await press(Qr.SCAN_BUTTON);
      await show(codes);
    },
  };
}
