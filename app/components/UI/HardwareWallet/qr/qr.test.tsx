import { KeyringTypes } from '@nembra/keyring-controller';
import type { Hex } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { verifyMessage } from 'viem/utils';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { addMoxelAccount } from '~/test/addMoxelAccount';
import { addQrAccount } from '~/test/addQrAccount';
import { expectRoute } from '~/test/currentRoute';
import { holdBeforeCamera, qrDevice } from '~/test/qrDevice';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { HARDWARE_WALLET_SCREENS } from '../routes';
import { HardwareWalletSheetTestIds } from '../testIds';
import {
  AccountSelectorSelectorsIDs,
  ConnectQRHardwareSelectorsIDs,
  HwQrScannerSelectorsIDs,
  QrSigningSelectorsIDs,
} from './testIds';

const control = controlWorld(worldUrl);

afterEach(async () => {
  simulatedPhone.restoreDefaults();
  await control.setScenario('qr-device', 'normal');
});

const getQrAccounts = () =>
  Engine.context.KeyringController.state.keyrings.find(({ type }) => type === KeyringTypes.qr)?.accounts ?? [];

async function openConnect() {
  const app = await renderFeature({ screens: HARDWARE_WALLET_SCREENS }, testWallets.new);
  simulatedPhone.set({ cameraAccess: 'granted' });
  NavigationHolder.navigation?.navigate(RouteNames.HW.CONNECT_QR_DEVICE);
  return app;
}

it('pairs after a wrong code, adds the chosen accounts, and forgets the device', async () => {
  await openConnect();
  await addMoxelAccount();
  const next = page.getByTestId(ConnectQRHardwareSelectorsIDs.CONTINUE_BUTTON);
  await next.click();
  await expect.element(page.getByTestId(HwQrScannerSelectorsIDs.STEP_TEXT)).toBeVisible();
  holdBeforeCamera(['0x00000000000000000000000000000000000000ff']);
  await page.getByTestId(HwQrScannerSelectorsIDs.TRY_AGAIN_BUTTON).click();
  await expect.element(page.getByTestId(HwQrScannerSelectorsIDs.STEP_TEXT)).toBeVisible();
  holdBeforeCamera(await qrDevice.readAccounts());

  await page.getByRole('checkbox', { name: /Account 4/ }).click();
  await page.getByTestId(AccountSelectorSelectorsIDs.NEXT_BUTTON).click();
  await page.getByRole('checkbox', { name: /Account 6/ }).click();
  await page.getByTestId(AccountSelectorSelectorsIDs.UNLOCK_BUTTON).click();
  await vi.waitFor(() => expect(getQrAccounts()).toHaveLength(2));
  await vi.waitFor(() =>
    expect(Engine.context.AccountsController.getSelectedAccount().address.toLowerCase()).toBe(
      getQrAccounts()[1]?.toLowerCase(),
    ),
  );
  // The screen closes by itself, shortly after the accounts were added.
  await expect.element(page.getByTestId(AccountSelectorSelectorsIDs.UNLOCK_BUTTON)).not.toBeInTheDocument();

  NavigationHolder.navigation?.navigate(RouteNames.HW.CONNECT_QR_DEVICE);
  await next.click();
  // The user may now hold another device, so the screen says whose addresses these are.
  await expect.element(page.getByText(/on the device that you connected before/)).toBeVisible();
  await expect.element(page.getByRole('checkbox', { name: /Account 4/ })).toBeDisabled();
  await page.getByTestId(AccountSelectorSelectorsIDs.FORGET_BUTTON).click();
  await page.getByTestId(AccountSelectorSelectorsIDs.FORGET_CONFIRM_BUTTON).click();
  await vi.waitFor(() => expect(getQrAccounts()).toEqual([]));
  await expectRoute(RouteNames.WALLET_VIEW);
  const { AccountsController, MultichainNetworkController } = Engine.context;
  expect(AccountsController.getSelectedMultichainAccount()?.address).toBe(testWallets.new.addresses[0]);
  expect(MultichainNetworkController.state.isEvmSelected).toBe(true);
});

it('signs a request that the device scans, and scans again after a wrong code', async () => {
  await openConnect();
  const from = await addQrAccount();
  const message = 'A message that takes more than one code. '.repeat(8);
  const sign = () => Engine.context.KeyringController.signPersonalMessage({ from, data: message });
  const code = page.getByTestId(QrSigningSelectorsIDs.CODE);
  const scan = page.getByTestId(QrSigningSelectorsIDs.SCAN_BUTTON);

  const cancelled = expect(sign()).rejects.toMatchObject({ code: 4001 });
  await qrDevice.lookAt(code);
  const earlier = await qrDevice.sign();
  await page.getByTestId(HardwareWalletSheetTestIds.CANCEL_BUTTON).click();
  await cancelled;

  const signature = sign();
  await qrDevice.lookAt(code);
  await scan.click();
  await expect.element(page.getByTestId(HwQrScannerSelectorsIDs.STEP_TEXT)).toBeVisible();
  holdBeforeCamera(['https://example.com']);
  await page.getByTestId(HardwareWalletSheetTestIds.CONTINUE_BUTTON).click();
  await expect.element(page.getByTestId(HwQrScannerSelectorsIDs.STEP_TEXT)).toBeVisible();
  holdBeforeCamera(earlier);
  await expect.element(page.getByRole('alert')).toHaveTextContent('This code answers another request');
  await scan.click();
  await expect.element(page.getByTestId(HwQrScannerSelectorsIDs.STEP_TEXT)).toBeVisible();
  await control.setScenario('qr-device', 'signs-with-another-phrase');
  holdBeforeCamera(await qrDevice.sign());
  await expect.element(page.getByRole('alert')).toHaveTextContent('does not belong');
  await control.setScenario('qr-device', 'normal');
  await qrDevice.lookAt(code);
  await scan.click();
  await expect.element(page.getByTestId(HwQrScannerSelectorsIDs.STEP_TEXT)).toBeVisible();
  holdBeforeCamera(await qrDevice.sign());
  expect(await verifyMessage({ address: from, message, signature: (await signature) as Hex })).toBe(true);
  await expect.element(page.getByTestId(HardwareWalletSheetTestIds.SHEET)).not.toBeInTheDocument();
});

it.each([
  { width: 360, height: 640, fontSize: '16px' },
  { width: 360, height: 640, fontSize: '32px' },
  { width: 320, height: 568, fontSize: '32px' },
])('shows the whole code on a phone of $width x $height with text of $fontSize', async ({ fontSize, ...window }) => {
  await page.viewport(window.width, window.height);
  document.documentElement.style.fontSize = fontSize;
  await openConnect();
  const from = await addQrAccount();
  const cancelled = expect(
    Engine.context.KeyringController.signPersonalMessage({ from, data: 'Ahoy' }),
  ).rejects.toMatchObject({ code: 4001 });
  const find = (testId: string) => page.getByTestId(testId).element().getBoundingClientRect();
  await expect.element(page.getByTestId(QrSigningSelectorsIDs.CODE)).toBeVisible();
  // Both move while the sheet opens.
  await expect
    .poll(() => find(QrSigningSelectorsIDs.CODE).bottom - find(HardwareWalletSheetTestIds.CANCEL_BUTTON).top)
    .toBeLessThanOrEqual(0);
  await page.getByTestId(HardwareWalletSheetTestIds.CANCEL_BUTTON).click();
  await cancelled;
});

it('leaves no request pending when the scanner or the screen is closed', async () => {
  const { store } = await openConnect();
  const next = page.getByTestId(ConnectQRHardwareSelectorsIDs.CONTINUE_BUTTON);
  const isScanning = () => store.getState().qrKeyringScanner.isScanning;
  await next.click();
  await page.getByRole('button', { name: 'Close' }).click();
  await vi.waitFor(() => expect(isScanning()).toBe(false));
  await next.click();
  await vi.waitFor(() => expect(isScanning()).toBe(true));
  NavigationHolder.navigation?.goBack();
  await vi.waitFor(() => expect(isScanning()).toBe(false));
  await Engine.context.KeyringController.persistAllKeyrings();
});
