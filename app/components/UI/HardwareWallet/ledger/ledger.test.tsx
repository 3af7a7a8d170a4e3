import { KeyringTypes } from '@nembra/keyring-controller';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { expectRoute } from '~/test/currentRoute';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { AccountSelectorSelectorsIDs } from '../qr/testIds';
import { HARDWARE_WALLET_SCREENS } from '../routes';
import { HardwareWalletSheetTestIds, SelectHardwareWalletSelectorsIDs } from '../testIds';
import { ConnectLedgerSelectorsIDs } from './testIds';

afterEach(async () => {
  simulatedPhone.restoreDefaults();
  await controlWorld(worldUrl).setScenario('ledger', 'normal');
});

const getLedgerAccounts = () =>
  Engine.context.KeyringController.state.keyrings.find(({ type }) => type === KeyringTypes.ledger)?.accounts ?? [];
const press = (testId: string) => page.getByTestId(testId).click();

it('finds the device when it comes into range, adds accounts of two paths, and forgets them', async () => {
  await renderFeature({ screens: HARDWARE_WALLET_SCREENS }, testWallets.new);
  const open = async () => {
    // Wait until this screen has closed: it does so shortly after the accounts were added.
    await expectRoute(RouteNames.WALLET_VIEW);
    NavigationHolder.navigation?.navigate('ConnectHardwareWalletFlow');
    await press(SelectHardwareWalletSelectorsIDs.LEDGER_BUTTON);
    await press(ConnectLedgerSelectorsIDs.CONTINUE_BUTTON);
  };
  simulatedPhone.set({ isBluetoothOn: false });
  await open();
  await expect.element(page.getByText('Bluetooth is off')).toBeVisible();
  simulatedPhone.set({ isBluetoothOn: true });
  await press(HardwareWalletSheetTestIds.CONTINUE_BUTTON);
  await expect.element(page.getByText('Ledger Nano X 1A2B')).toBeVisible();
  await press(HardwareWalletSheetTestIds.CONTINUE_BUTTON);

  await page.getByRole('checkbox', { name: /Account 2/ }).click();
  // The list still shows the accounts of the previous device.
  await controlWorld(worldUrl).setScenario('ledger', 'another-phrase');
  await press(AccountSelectorSelectorsIDs.UNLOCK_BUTTON);
  await expect.element(page.getByText(/does not belong to the connected device/)).toBeVisible();
  expect(getLedgerAccounts()).toEqual([]);
  await controlWorld(worldUrl).setScenario('ledger', 'normal');
  await press(ConnectLedgerSelectorsIDs.CONTINUE_BUTTON);
  await press(HardwareWalletSheetTestIds.CONTINUE_BUTTON);
  await page.getByRole('checkbox', { name: /Account 2/ }).click();
  await press(AccountSelectorSelectorsIDs.UNLOCK_BUTTON);
  await vi.waitFor(() => expect(getLedgerAccounts()).toHaveLength(1));

  await open();
  await press(HardwareWalletSheetTestIds.CONTINUE_BUTTON);
  await page.getByText('Ledger Legacy').click();
  await press(AccountSelectorSelectorsIDs.NEXT_BUTTON);
  await page.getByRole('checkbox', { name: /Account 6/ }).click();
  await press(AccountSelectorSelectorsIDs.UNLOCK_BUTTON);
  await vi.waitFor(() => expect(getLedgerAccounts()).toHaveLength(2));

  await open();
  await press(HardwareWalletSheetTestIds.CONTINUE_BUTTON);
  await press(AccountSelectorSelectorsIDs.FORGET_BUTTON);
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent(/Ledger.+, .*Ledger/);
  expect(getLedgerAccounts()).toHaveLength(2);
  await press(AccountSelectorSelectorsIDs.FORGET_CONFIRM_BUTTON);
  await vi.waitFor(() => expect(getLedgerAccounts()).toEqual([]));
});
