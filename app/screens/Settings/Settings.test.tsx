import { tokens } from 'local-world/addresses';
import { testWallets } from 'local-world/wallets';
import { encodeFunctionData, erc20Abi } from 'viem';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setOsAuthEnabled } from '~/actions/security';
import { toggleBasicFunctionality } from '~/actions/settings';
import { Authentication, AuthenticationType } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { SecureCredentialStore } from '~/core/SecureCredentialStore';
import { locale } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames } from '~/navigation/routes';
import { ConfirmationRowComponentIDs } from '~/screens/Confirmations/testIds';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { expectRoute } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { openPayingWallet } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { analytics } from '~/util/analytics';
import { SETTINGS_SHEETS, SettingsFlow } from './routes';
import {
  AdvancedViewSelectorsIDs as Advanced,
  BACKUP_AND_SYNC_CONFIRM_TEST_IDS as Confirm,
  BACKUP_AND_SYNC_FEATURES_TOGGLES_TEST_IDS as Features,
  FiatOnTestnetsBottomSheetSelectorsIDs as FiatSheet,
  GeneralSettingsSelectorsIDs as General,
  BACKUP_AND_SYNC_TOGGLE_TEST_IDS as Main,
  SecurityPrivacyViewSelectorsIDs as Security,
} from './testIds';

const FEATURE = {
  screens: { [RouteNames.SETTINGS_VIEW]: { getComponent: () => SettingsFlow } },
  sheets: SETTINGS_SHEETS,
};

const open = (screen: RouteName) => NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW, { screen });
const toggle = (testID: string) => page.getByTestId(testID).getByRole('switch').click();
const sheetHasGone = () => expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

async function choose(testID: string, name: string): Promise<void> {
  await page.getByTestId(testID).getByRole('button').click();
  await page.getByRole('radio', { name }).click();
  await sheetHasGone();
}

it('changes the currency and the language, and asks before it shows fiat values on test networks', async () => {
  const { store } = await renderFeature(FEATURE);
  open('AdvancedSettings');
  await toggle(Advanced.SHOW_FIAT_ON_TESTNETS);
  await press(FiatSheet.CANCEL_BUTTON);
  await sheetHasGone();
  expect(store.getState().settings.showFiatOnTestnets).toBeFalsy();
  await toggle(Advanced.SHOW_FIAT_ON_TESTNETS);
  await press(FiatSheet.CONTINUE_BUTTON);
  expect(store.getState().settings.showFiatOnTestnets).toBe(true);
  await sheetHasGone();

  open(RouteNames.SETTINGS.GENERAL_SETTINGS);
  await choose(General.CURRENCY, 'EUR');
  await expect.poll(() => selectCurrentCurrency(store.getState())).toBe('eur');
  await choose(General.LANGUAGE, 'English');
  await expectRoute(RouteNames.SETTINGS.GENERAL_SETTINGS);
  await choose(General.LANGUAGE, 'Deutsch');
  await expectRoute(RouteNames.WALLET_VIEW);
  expect(locale).toBe('de');
});

it('sets the auto-lock time, changes "remember me" only with the password, and turns the outside services off', async () => {
  const { store } = await renderFeature(FEATURE);
  const tracked = vi.spyOn(analytics, 'trackEvent');
  open(RouteNames.SETTINGS.SECURITY_SETTINGS);
  await choose(Security.AUTO_LOCK_SECTION, 'After 5 minutes');
  expect(store.getState().settings.lockTime).toBe(300_000);

  const { password } = testWallets.funded;
  for (const [typed, authType] of [
    [password, AuthenticationType.REMEMBER_ME],
    ['not the password', AuthenticationType.REMEMBER_ME],
    [password, AuthenticationType.PASSWORD],
  ] as const) {
    await toggle(Security.REMEMBER_ME_TOGGLE);
    await page.getByTestId(Security.REMEMBER_ME_PASSWORD_INPUT).fill(typed);
    await press(Security.REMEMBER_ME_CONFIRM_BUTTON);
    if (typed !== password)
      await page.getByRole('alertdialog', { name: 'Incorrect password' }).getByRole('button').click();
    await sheetHasGone();
    expect((await Authentication.getType()).currentAuthType).toBe(authType);
    expect(store.getState().security.allowLoginWithRememberMe).toBe(authType === AuthenticationType.REMEMBER_ME);
  }

  await toggle(Security.BASIC_FUNCTIONALITY_TOGGLE);
  // The sheet has to say which money can't be reached afterwards.
  await expect.element(page.getByText(/lent or unstaked/)).toBeVisible();
  await press(Security.BASIC_FUNCTIONALITY_CONFIRM_BUTTON);
  await expect.poll(() => store.getState().settings.basicFunctionalityEnabled).toBe(false);
  expect(tracked.mock.calls.slice(-2).map(([event]) => event)).toMatchObject([
    { name: 'Basic Functionality Disabled' },
    { name: 'Settings Updated', properties: { old_value: true, new_value: false } },
  ]);
});

it('turns biometric unlock on, and the switch shows the real state, even if the phone refuses', async () => {
  const { store } = await renderFeature(FEATURE);
  // This was chosen earlier, on a phone that has since lost the password.
  store.dispatch(setOsAuthEnabled(true));
  open(RouteNames.SETTINGS.SECURITY_SETTINGS);
  const device = page.getByTestId(Security.DEVICE_SECURITY_TOGGLE).getByRole('switch');
  await expect.element(device).not.toBeChecked();

  await device.click();
  const field = page.getByTestId(Security.LOGIN_OPTIONS_PASSWORD_INPUT);
  await field.fill('not the password');
  await press(Security.LOGIN_OPTIONS_CONFIRM_BUTTON);
  await expect.element(page.getByText("That password isn't right", { exact: false })).toBeVisible();
  await field.fill(testWallets.funded.password);
  const write = vi.spyOn(SecureCredentialStore, 'setGenericPassword').mockRejectedValueOnce(new Error('cancelled'));
  await press(Security.LOGIN_OPTIONS_CONFIRM_BUTTON);
  await expect.element(page.getByText("The setting couldn't be changed", { exact: false })).toBeVisible();
  write.mockRestore();
  await press(Security.LOGIN_OPTIONS_CONFIRM_BUTTON);
  await sheetHasGone();
  await expect.element(device).toBeChecked();
  expect((await Authentication.getType()).currentAuthType).toBe(AuthenticationType.BIOMETRIC);

  await device.click();
  await field.fill(testWallets.funded.password);
  await press(Security.LOGIN_OPTIONS_CONFIRM_BUTTON);
  await sheetHasGone();
  await expect.element(device).not.toBeChecked();
  expect(await Authentication.getPassword()).toBeUndefined();
});

it('shows a confirmation with its data and amounts in coins first, and clears the records of one account', async () => {
  const { ask, from } = await openPayingWallet(FEATURE);
  open('AdvancedSettings');
  await toggle(Advanced.SHOW_HEX_DATA);
  await toggle(Advanced.DISMISS_SMART_ACCOUNT_UPDATE);
  const { PreferencesController } = Engine.context;
  await expect.poll(() => PreferencesController.state.dismissSmartAccountSuggestionEnabled).toBe(true);
  open(RouteNames.SETTINGS.GENERAL_SETTINGS);
  await page.getByText('Crypto', { exact: true }).click();

  const args = [testWallets.manyAccounts.addresses[0], 1n] as const;
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args });
  const { result } = await ask({ to: tokens.dollar.address, data });
  await expect.element(page.getByText(data)).toBeVisible();
  await expect.element(page.getByTestId(ConfirmationRowComponentIDs.GAS_FEES_DETAILS)).toHaveTextContent(/ETH.*\$/);
  await press('confirm-button');
  await result;
  await expectRoute(RouteNames.TRANSACTIONS_VIEW);
  // A payment that still waits for a block would be kept.
  const { TransactionController } = Engine.context;
  await expect.poll(() => TransactionController.state.transactions[0]?.status).toBe('confirmed');

  for (const [address, recordsLeft] of [
    [testWallets.new.addresses[0], 1],
    [from, 0],
  ] as const) {
    Engine.setSelectedAddress(address);
    EngineService.flushState();
    open('AdvancedSettings');
    await page.getByRole('button', { name: 'Clear transaction records' }).click();
    await press(Advanced.RESET_ACCOUNT_CONFIRM_BUTTON);
    expect(TransactionController.state.transactions).toHaveLength(recordsLeft);
  }
});

it('switches backup and sync, and the synced features; with outside services off it asks to turn both on', async () => {
  const { store } = await renderFeature(FEATURE);
  const switches = () => Engine.context.UserStorageController.state;
  open(RouteNames.SETTINGS.BACKUP_AND_SYNC);
  await toggle(Features.TOGGLE_CONTACT_SYNCING);
  await expect.poll(() => switches().isContactSyncingEnabled).toBe(false);
  await toggle(Main.TOGGLE);
  await expect.poll(() => switches().isBackupAndSyncEnabled).toBe(false);
  expect(switches().isAccountSyncingEnabled).toBe(true);

  store.dispatch(toggleBasicFunctionality(false));
  await toggle(Main.TOGGLE);
  await press(Confirm.CONFIRM);
  await expect.poll(() => switches().isBackupAndSyncEnabled).toBe(true);
  expect(store.getState().settings.basicFunctionalityEnabled).toBe(true);
});
