import { type Hex, toHex } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { parseEther } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { HwQrScannerSelectorsIDs, QrSigningSelectorsIDs } from '~/components/UI/HardwareWallet/qr/testIds';
import { HardwareWalletSheetTestIds as Sheet } from '~/components/UI/HardwareWallet/testIds';
import { Engine } from '~/core/Engine';
import * as hardware from '~/core/HardwareWallets';
import { simulatedPhone } from '~/platform/simulated-phone';
import { ConfirmationSelectorsIDs as Confirm } from '~/screens/Confirmations';
import { LoginViewSelectors } from '~/screens/Login/testIds';
import { addLedgerAccount } from '~/test/addLedgerAccount';
import { addQrAccount } from '~/test/addQrAccount';
import { openPayingWallet } from '~/test/openPayingWallet';
import { holdBeforeCamera, qrDevice } from '~/test/qrDevice';
import { renderApp, renderSignedInApp, submitPassword } from '~/test/renderApp';
import { worldUrl } from '~/test/worldUrl';
import { addTransactionBatch } from '~/util/transaction-controller';

const control = controlWorld(worldUrl);
const pressDevice = (approve: boolean) =>
  vi.waitFor(async () => expect(await control.run('ledger', 'press', { approve })).toBe(true), 30_000);

/** A site pays two strangers, and the user confirms both payments together. */
async function payTwo(from: Hex): Promise<void> {
  const transactions = [1, 2].map(() => ({
    params: { to: privateKeyToAddress(generatePrivateKey()), value: toHex(7) },
  }));
  const request = { from, networkClientId: 'mainnet', origin: 'https://harbor.example', transactions };
  addTransactionBatch({ ...request, disable7702: true }).catch(() => undefined);
  await expect.element(page.getByTestId(Confirm.CONFIRM_BUTTON)).toBeEnabled();
  await page.getByTestId(Confirm.CONFIRM_BUTTON).click();
}

it('counts the steps on the sheet of a device, and says how many were sent when one is refused', async () => {
  const { chain } = await openPayingWallet();
  const from = await addLedgerAccount(hardware);
  await chain.setBalance({ address: from, value: parseEther('1') });
  await control.setScenario('ledger', 'waits');
  onTestFinished(async () => void (await control.setScenario('ledger', 'normal')));
  const sheet = page.getByTestId(Sheet.SHEET);
  const dialog = page.getByRole('alertdialog');
  const pay = async () => {
    await payTwo(from);
    await expect.element(sheet).toHaveTextContent('Step 1 of 2');
  };

  await pay();
  await pressDevice(false);
  await expect.element(sheet).not.toBeInTheDocument();
  await expect.element(dialog).not.toBeInTheDocument();

  await pay();
  await pressDevice(true);
  await expect.element(sheet).toHaveTextContent('Step 2 of 2');
  await expect.element(sheet).not.toHaveTextContent('Nothing');
  await pressDevice(false);
  await expect.element(dialog).toHaveTextContent('Steps sent: 1 of 2');
  await dialog.getByRole('button').click();
  await expect.element(dialog).not.toBeInTheDocument();
});

it.each(['its Ledger goes away', 'it is cancelled on the sheet of a QR device'])(
  'says that one of two payments was sent when the second ends because %s',
  async (reason) => {
    const { chain } = await openPayingWallet();
    const isLedger = reason === 'its Ledger goes away';
    const from = await (isLedger ? addLedgerAccount(hardware) : addQrAccount());
    await chain.setBalance({ address: from, value: parseEther('1') });
    await control.setScenario('ledger', 'waits');
    simulatedPhone.set({ cameraAccess: 'granted' });
    onTestFinished(async () => {
      await control.setScenario('ledger', 'normal');
      simulatedPhone.restoreDefaults();
    });
    await payTwo(from);
    const sheet = page.getByTestId(Sheet.SHEET);
    await expect.element(sheet).toHaveTextContent('Step 1 of 2');
    if (isLedger) await pressDevice(true);
    else {
      await qrDevice.lookAt(page.getByTestId(QrSigningSelectorsIDs.CODE));
      await page.getByTestId(QrSigningSelectorsIDs.SCAN_BUTTON).click();
      await expect.element(page.getByTestId(HwQrScannerSelectorsIDs.STEP_TEXT)).toBeVisible();
      holdBeforeCamera(await qrDevice.sign());
    }
    await expect.element(sheet).toHaveTextContent('Step 2 of 2');
    if (isLedger) {
      // While the wallet still looks for the device, the payment would wait for it.
      await vi.waitFor(async () => expect(await control.run('ledger', 'look', {})).toMatch(/^Send 7 wei/), 30_000);
      await control.setScenario('ledger', 'out-of-reach');
      await expect.element(page.getByTestId(Sheet.CONTINUE_BUTTON)).toBeVisible();
    }
    await expect.element(sheet).not.toHaveTextContent(/nothing/i);
    if (!isLedger) await page.getByTestId(Sheet.CANCEL_BUTTON).click();
    const dialog = page.getByRole('alertdialog');
    await expect.element(dialog).toHaveTextContent('Steps sent: 1 of 2');
  },
);

it('says after the next login that the end of the app has stopped a batch', async () => {
  const app = await renderSignedInApp();
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  onTestFinished(async () => void (await control.setBlocks({ chainId: 1, blocks: 'instant' })));
  const [from] = testWallets.funded.addresses;
  await payTwo(from);
  await expect.poll(() => Engine.context.TransactionController.state.transactions.at(-1)?.status).toBe('submitted');
  await app.stop();

  await renderApp();
  await expect.element(page.getByTestId(LoginViewSelectors.PASSWORD_INPUT)).toBeVisible();
  const dialog = page.getByRole('alertdialog');
  expect(dialog.elements()).toEqual([]);
  await submitPassword(testWallets.funded.password);
  await expect.element(dialog).toHaveTextContent('Steps sent: 1 of 2');
});
