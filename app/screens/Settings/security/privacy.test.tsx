import { Caip25CaveatType, Caip25EndowmentPermissionName } from '@nembra/caip25';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { settingsUnread } from '~/actions/settings';
import { EngineHolder } from '~/core/Engine/holder';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { LOGIN_SHEETS } from '~/screens/Login/routes';
import { connectedSites } from '~/test/connectedSites';
import { expectRoute } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { analytics } from '~/util/analytics';
import { SETTINGS_SHEETS, SettingsFlow } from '../routes';
import { AboutNembraSelectorsIDs as About, SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

const FEATURE = {
  screens: { [RouteNames.SETTINGS_VIEW]: { getComponent: () => SettingsFlow } },
  sheets: { ...SETTINGS_SHEETS, ...LOGIN_SHEETS },
};
const open = (screen: string) => NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW, { screen } as never);
const toggle = (testID: string) => page.getByTestId(testID).getByRole('switch').click();

it('allows marketing only together with usage data, and reports a refusal before it takes effect', async () => {
  const { store } = await renderFeature(FEATURE);
  await analytics.optOut();
  const told: string[] = [];
  const track = vi.spyOn(analytics, 'trackEvent').mockImplementation(({ name }) => {
    told.push(`${name} ${analytics.isEnabled()}`);
  });
  const isMarketingOn = () => store.getState().security.dataCollectionForMarketing;

  open(RouteNames.SETTINGS.SECURITY_SETTINGS);
  await toggle(ids.DATA_COLLECTION_SWITCH);
  await expect.poll(isMarketingOn).toBe(true);
  expect(told.splice(0)).toEqual([
    'Metrics Opt In true',
    'Analytics Preference Selected true',
    'Analytics Preference Selected true',
  ]);

  await toggle(ids.KESTLYTICS_SWITCH);
  await page.getByRole('alertdialog').getByRole('button').click();
  expect(told).toEqual(['Metrics Opt Out true']);
  expect([analytics.isEnabled(), isMarketingOn()]).toEqual([false, false]);
  track.mockRestore();
});

it('keeps the choice about usage data in a run that could not read whether services may be used', async () => {
  const { store } = await renderFeature(FEATURE);
  await analytics.optIn();
  const refuse = vi.spyOn(analytics, 'optOut');
  store.dispatch(settingsUnread());
  open(RouteNames.SETTINGS.SECURITY_SETTINGS);
  const usageData = page.getByTestId(ids.KESTLYTICS_SWITCH).getByRole('switch');
  await expect.element(usageData).toBeDisabled();
  await expect.element(usageData).not.toBeChecked();
  expect(refuse).not.toHaveBeenCalled();
  refuse.mockRestore();
});

it('disconnects every site but no part of the wallet, and says that data cannot be deleted', async () => {
  await renderFeature(FEATURE);
  const { AccountsController, PermissionController } = EngineHolder.context;
  const { address } = AccountsController.getSelectedAccount();
  const value = {
    requiredScopes: {},
    optionalScopes: { 'eip155:1': { accounts: [`eip155:1:${address}`] } },
    sessionProperties: {},
    isMultichainOrigin: false,
  };
  PermissionController.grantPermissions({
    subject: { origin: 'https://harbor.test' },
    approvedPermissions: { [Caip25EndowmentPermissionName]: { caveats: [{ type: Caip25CaveatType, value }] } },
  });
  const everybody = PermissionController.getSubjectNames().length;
  open(RouteNames.SETTINGS.PERMISSIONS);
  await expect.element(page.getByText('harbor.test')).toBeVisible();

  open(RouteNames.SETTINGS.SECURITY_SETTINGS);
  await press(ids.CLEAR_PRIVACY_DATA_BUTTON);
  await page.getByRole('button', { name: 'Clear', exact: true }).click();
  await expect.poll(connectedSites).toEqual([]);
  expect(PermissionController.getSubjectNames()).toHaveLength(everybody - 1);

  await press(ids.DELETE_METRICS_BUTTON);
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent("The data wasn't deleted");
  await page.getByRole('alertdialog').getByRole('button', { name: 'Close' }).click();

  await press(ids.DELETE_WALLET_BUTTON);
  await expectRoute(RouteNames.MODAL.DELETE_WALLET);
});

it('shows its version', async () => {
  await renderFeature(FEATURE);
  open(RouteNames.SETTINGS.ABOUT);
  await expect.element(page.getByTestId(About.VERSION)).toHaveTextContent(/^Version \d+\.\d+\.\d+ \(\d+\)$/);
});
