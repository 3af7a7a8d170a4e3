import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { NotificationSettingsViewSelectorsIDs as IDs } from '~/constants/notificationSettingsTestIds';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { SETTINGS_SHEETS, SettingsFlow } from '../routes';

const control = controlWorld(worldUrl);
afterEach(() => control.setScenario('authenticated-user-storage', 'normal'));

const wallet = testWallets.manyAccounts;
const toggleOf = (testID: string) => page.getByTestId(testID).getByRole('switch');
const expectSwitch = (testID: string, isOn: boolean) =>
  expect.element(toggleOf(testID)).toHaveAttribute('aria-checked', String(isOn));

async function readStored(): Promise<Record<string, boolean>> {
  const stored = await Engine.controllerMessenger.call('AuthenticatedUserStorageService:getNotificationPreferences');
  return Object.fromEntries(stored!.walletActivity.accounts.map(({ address, enabled }) => [address, enabled]));
}

async function openSettings() {
  await renderFeature(
    { screens: { [RouteNames.SETTINGS_VIEW]: { getComponent: () => SettingsFlow } }, sheets: SETTINGS_SHEETS },
    wallet,
  );
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW, { screen: RouteNames.SETTINGS.NOTIFICATIONS });
}

it('stores quick taps on several accounts as they are shown, and reverts the ones that were refused', async () => {
  await openSettings();
  await toggleOf(IDs.NOTIFICATIONS_TOGGLE).click();
  await page.getByTestId(IDs.SECTION('walletActivity')).click();
  const [first, second, third] = wallet.addresses
    .slice(0, 3)
    .map((address) => IDs.ACCOUNT_NOTIFICATION_TOGGLE(address));
  await expectSwitch(first!, true);

  await control.setScenario('authenticated-user-storage', 'slow');
  for (const id of [first, second, first, third, first, second]) {
    (toggleOf(id!).element() as HTMLElement).click();
    await new Promise((resolve) => setTimeout(resolve, 30));
  }
  await expectSwitch(first!, false);
  await expectSwitch(second!, true);
  await expectSwitch(third!, false);
  const shown = [false, true, false];
  await control.setScenario('authenticated-user-storage', 'normal');
  await vi.waitFor(
    async () => {
      const stored = await readStored();
      expect(wallet.addresses.slice(0, 3).map((address) => stored[address.toLowerCase()])).toEqual(shown);
    },
    { timeout: 30_000, interval: 500 },
  );

  await control.setScenario('authenticated-user-storage', 'failing');
  await toggleOf(second!).click();
  await expect.element(page.getByText('That was not changed. Try again.')).toBeVisible();
  await expectSwitch(second!, true);
});

it('keeps the last choice for an account when the screen closes during a write', async () => {
  await openSettings();
  await toggleOf(IDs.NOTIFICATIONS_TOGGLE).click();
  const openAccounts = () => page.getByTestId(IDs.SECTION('walletActivity')).click();
  await openAccounts();
  const address = wallet.addresses[3]!;
  const id = IDs.ACCOUNT_NOTIFICATION_TOGGLE(address);
  await expectSwitch(id, true);
  await control.setScenario('authenticated-user-storage', 'slow');
  await toggleOf(id).click();
  await toggleOf(id).click();
  await toggleOf(id).click();
  NavigationHolder.navigation?.goBack();
  await expect.element(page.getByTestId(id)).not.toBeInTheDocument();
  await openAccounts();
  await expectSwitch(id, false);
  await toggleOf(id).click();
  await control.setScenario('authenticated-user-storage', 'normal');
  await new Promise((resolve) => setTimeout(resolve, 6000));
  await expectSwitch(id, true);
  await vi.waitFor(async () => expect((await readStored())[address.toLowerCase()]).toBe(true));
});

it("opens the phone's settings if the user has denied the permission there", async () => {
  await openSettings();
  simulatedPhone.set({ allowsNotifications: false });
  await toggleOf(IDs.NOTIFICATIONS_TOGGLE).click();
  await expect.element(page.getByTestId(IDs.SYSTEM_SETTINGS)).toBeVisible();
  await expectSwitch(IDs.NOTIFICATIONS_TOGGLE, true);
  await expectSwitch(IDs.PUSH_NOTIFICATIONS_TOGGLE, false);
});

it("turns the push switch off again when the user denies the phone's permission", async () => {
  await openSettings();
  const { NotificationServicesController } = Engine.context;
  await NotificationServicesController.enableNembraNotifications({ registerPushNotifications: false });
  await expectSwitch(IDs.PUSH_NOTIFICATIONS_TOGGLE, false);
  simulatedPhone.set({ allowsNotifications: false });
  await toggleOf(IDs.PUSH_NOTIFICATIONS_TOGGLE).click();
  await expect.element(page.getByTestId(IDs.SYSTEM_SETTINGS)).toBeVisible();
  await expectSwitch(IDs.PUSH_NOTIFICATIONS_TOGGLE, false);
});
