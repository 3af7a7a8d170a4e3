/*
 * Pays with accounts whose keys are on hardware devices, a Ledger and one that works through QR
 * codes. A shared helper funds the device's address on the chain and opens the app with an
 * unrelated wallet, to which each case adds the device. Success is read from the recipient's
 * balance. The Ledger case also cuts the app off between approval and signature, and the QR case
 * carries codes both ways between screen and camera.
 */
import { connectToChain, controlWorld, fundAccount, ledgerPhrases, qrDevicePhrases, testWallets } from 'local-world';
import { type Hex, parseEther } from 'viem';
import { generatePrivateKey, mnemonicToAccount, privateKeyToAddress } from 'viem/accounts';
import { expect, it } from 'vitest';
import { CancelSpeedupSelectorsIDs } from '~/components/UI/Activity/testIds';
import { activityScreen } from '../drivers/activity';
import { confirmScreen } from '../drivers/confirm';
import { hardwareWallet } from '../drivers/hardwareWallet';
import { loginScreen } from '../drivers/login';
import { setStage } from '../support/openApp';
import { preparePayment } from '../support/pay';
import { readPhoneFile } from '../support/phone';
import { readCode } from '../support/readCode';

const wallet = testWallets.new;
const PATIENT = { timeout: 60_000 };

async function openWallet(phrase: string) {
  const { world, openPhone } = await setStage();
  // Takes the first account of the device's phrase. This is the address that pays, not one of the
  // phone's own wallet.
  const { address } = mnemonicToAccount(phrase);
  await fundAccount({ worldUrl: world.url, address });
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(PATIENT.timeout);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  return {
    address,
    page,
    control: controlWorld(world.url),
    device: hardwareWallet(page),
    coinsOf: (owner: Hex) => chain.getBalance({ address: owner }),
  };
}

/**
 * A fresh random address starts at zero, so its balance equals the sum of what was paid to it.
 */
const stranger = () => privateKeyToAddress(generatePrivateKey());

it('pays from a Ledger, and has it sign later what the end of the app has cut off', async () => {
  const { address, page, control, device, coinsOf } = await openWallet(ledgerPhrases.own);
  await device.addLedger();
  const to = stranger();
  await preparePayment(page, { symbol: 'ETH', amount: '0.25', to });
  await confirmScreen(page).confirm();
  await expect.poll(() => coinsOf(to), PATIENT).toBe(parseEther('0.25'));

  await control.setScenario('ledger', 'waits');
  // Taken after the first payment, so a later difference can only come from the second one.
  const before = await coinsOf(address);
  await preparePayment(page, { symbol: 'ETH', amount: '0.125', to });
  // Not awaited, because the device does not answer and the reload cuts the confirmation off. The
  // catch keeps that from surfacing as an unhandled rejection.
  void confirmScreen(page)
    .confirm()
    .catch(() => undefined);
  await device.sheet.getByText('Confirm on your device').waitFor();
  // The reload may come only after the approved transaction is stored on the phone. If it came
  // earlier, there might be nothing left to sign after the restart.
  await expect
    .poll(() => readPhoneFile(page, 'persist-TransactionController'), PATIENT)
    .toContain('"status":"approved"');
  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await control.setScenario('ledger', 'normal');
  await activityScreen(page).open();
  // Nothing has left the account yet, neither the amount nor a fee.
  expect(await coinsOf(address)).toBe(before);
  await page.getByTestId(CancelSpeedupSelectorsIDs.SIGN_BUTTON).click();
  // The first 0.25 and the resumed 0.125 make 0.375, so the second payment arrived exactly once.
  await expect.poll(() => coinsOf(to), PATIENT).toBe(parseEther('0.375'));
});

it('pays from a QR device, which reads the screen and is read by the camera', async () => {
  const { page, control, device, coinsOf } = await openWallet(qrDevicePhrases.own);
  await device.addQrDevice((await control.run('qr-device', 'showAccounts', {})) as string[]);
  const to = stranger();
  await preparePayment(page, { symbol: 'ETH', amount: '0.25', to });
  // Stays pending while the codes are exchanged, and is awaited after the device's answer.
  // Awaiting it here would block the exchange it depends on.
  const confirmed = confirmScreen(page).confirm();
  await device.code.waitFor();
  // Passes one code from the screen to the device and yields false when none is readable. Polling
  // repeats this until the device reports true, as a request may be spread over several codes.
  const see = async () => {
    // Between two codes, the screen shows none.
    const text = await readCode(page, device.code).catch(() => '');
    return text !== '' && control.run('qr-device', 'see', { codes: [text] });
  };
  await expect.poll(see, PATIENT).toBe(true);
  await device.answer((await control.run('qr-device', 'sign', {})) as string[]);
  await confirmed;
  await expect.poll(() => coinsOf(to), PATIENT).toBe(parseEther('0.25'));
});
