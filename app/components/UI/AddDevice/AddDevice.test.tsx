import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setCompletedOnboarding } from '~/actions/onboarding';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { DIALOG_SCREENS } from '~/screens/Dialogs/routes';
import { REVEAL_CREDENTIAL_SCREENS } from '~/screens/RevealCredential/routes';
import { SCANNER_SCREENS } from '~/screens/ScanOrReceive/routes';
import { expectRoute } from '~/test/currentRoute';
import { renderFeature } from '~/test/renderFeature';
import { scanCode } from '~/test/scanCode';
import { worldUrl } from '~/test/worldUrl';
import { ADD_DEVICE_ROOT_SCREENS, ADD_DEVICE_SCREENS } from './routes';
import { AddDeviceToWalletTestIds as ids } from './testIds';

const control = controlWorld(worldUrl);
afterEach(() => control.setScenario('sync-source', 'normal'));

const text = (name: string) =>
  page.getByText(strings(`app_settings.add_device.${name}` as 'app_settings.add_device.title'));

async function show(scenario: string): Promise<string> {
  await control.setScenario('sync-source', scenario);
  return (await control.run('sync-source', 'show', {})) as string;
}

/** Scans the other device's code, and enters this phone's code there, or `wrongCode` instead. */
async function connect(scenario: string, wrongCode?: string): Promise<void> {
  await page.getByTestId(ids.SCAN_QR_CODE_BUTTON).click();
  await scanCode(await show(scenario));
  const shown = page.getByTestId(ids.VERIFICATION_CODE);
  await expect.element(shown).toBeVisible();
  const code = wrongCode ?? shown.element().textContent?.replace(/\D/g, '');
  for (let tries = wrongCode ? 3 : 1; tries > 0; tries--) await control.run('sync-source', 'typeCode', { code });
}

it('explains in its own words why a sync ended, then adds the wallets that the user has reviewed, once', async () => {
  const { store } = await renderFeature(
    {
      screens: ADD_DEVICE_SCREENS,
      rootScreens: { ...SCANNER_SCREENS, ...ADD_DEVICE_ROOT_SCREENS, ...REVEAL_CREDENTIAL_SCREENS },
      sheets: DIALOG_SCREENS,
    },
    testWallets.manyAccounts,
  );
  store.dispatch(setCompletedOnboarding(true));
  const { KeyringController } = Engine.context;
  // The wallet adds other keyrings by itself.
  const listSecrets = () =>
    KeyringController.state.keyrings
      .filter(({ type }) => ['HD Key Tree', 'Simple Key Pair'].includes(type))
      .map(({ accounts }) => accounts[0]);
  const before = listSecrets();
  NavigationHolder.navigation?.navigate('AddDeviceToWallet');

  await page.getByTestId(ids.SCAN_QR_CODE_BUTTON).click();
  await scanCode('https://example.com');
  await expect.element(text('scanner_invalid')).toBeVisible();
  await scanCode(await show('expired'));
  await expect.element(text('scanner_expired')).toBeVisible();
  NavigationHolder.navigation?.goBack();

  await connect('cancels');
  await expect.element(text('extension_cancelled_title')).toBeVisible();
  await page.getByRole('button', { name: strings('app_settings.add_device.extension_cancelled_button') }).click();
  await connect('malformed');
  await expect.element(text('import_failed_title')).toBeVisible();
  await page.getByRole('button', { name: strings('app_settings.add_device.import_failed_button') }).click();
  await connect('normal', 'wrong');
  await expect.element(text('connection_failed')).toBeVisible();
  expect(listSecrets()).toEqual(before);

  await connect('normal');
  await expect.element(page.getByText('Old key')).toBeVisible();
  expect(listSecrets()).toEqual(before);
  await page.getByTestId(ids.IMPORT_BUTTON).click();
  await vi.waitFor(() => expect(listSecrets()).toHaveLength(3));
  await expect.element(page.getByTestId(ids.SCREEN)).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'Back up now' }).click();
  await expectRoute(RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL);
  NavigationHolder.navigation?.goBack();

  NavigationHolder.navigation?.navigate('AddDeviceToWallet');
  await connect('normal');
  await expect.element(text('already_synced_title')).toBeVisible();
});
