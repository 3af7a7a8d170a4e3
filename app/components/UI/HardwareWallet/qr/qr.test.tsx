import { KeyringTypes } from '@nembra/keyring-controller';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { holdBeforeCamera, qrDevice } from '~/test/qrDevice';
import { renderFeature } from '~/test/renderFeature';
import { HARDWARE_WALLET_SCREENS } from '../routes';
import { AccountSelectorSelectorsIDs, ConnectQRHardwareSelectorsIDs, HwQrScannerSelectorsIDs } from './testIds';

afterEach(() => simulatedPhone.restoreDefaults());

const getQrAccounts = () =>
  Engine.context.KeyringController.state.keyrings.find(({ type }) => type === KeyringTypes.qr)?.accounts ?? [];

async function openConnect() {
  simulatedPhone.set({ cameraAccess: 'granted' });
  const app = await renderFeature({ screens: HARDWARE_WALLET_SCREENS }, testWallets.new);
  NavigationHolder.navigation?.navigate(RouteNames.HW.CONNECT_QR_DEVICE);
  return app;
}

it('pairs after a wrong code, adds the chosen accounts, and forgets the device', async () => {
  await openConnect();
  const next = page.getByTestId(ConnectQRHardwareSelectorsIDs.CONTINUE_BUTTON);
  await next.click();
  await expect.element(page.getByTestId(HwQrScannerSelectorsIDs.CONTAINER)).toBeVisible();
  holdBeforeCamera(['0x00000000000000000000000000000000000000ff']);
  await page.getByTestId(HwQrScannerSelectorsIDs.TRY_AGAIN_BUTTON).click();
  await expect.element(page.getByTestId(HwQrScannerSelectorsIDs.STEP_TEXT)).toBeVisible();
  await qrDevice.showAccounts();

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

  NavigationHolder.navigation?.navigate(RouteNames.HW.CONNECT_QR_DEVICE);
  await next.click();
  await expect.element(page.getByRole('checkbox', { name: /Account 4/ })).toBeDisabled();
  await page.getByTestId(AccountSelectorSelectorsIDs.FORGET_BUTTON).click();
  await vi.waitFor(() => expect(getQrAccounts()).toEqual([]));
});

it('leaves nothing waiting when the scanner or the screen is closed', async () => {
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
