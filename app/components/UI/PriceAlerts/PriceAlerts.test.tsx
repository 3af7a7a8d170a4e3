import { controlWorld } from 'local-world/control';
import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { NotificationSettingsViewSelectorsIDs as Gate } from '~/constants/notificationSettingsTestIds';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { expectRoute } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { PRICE_ALERT_SCREENS } from './routes';
import { PriceAlertSelectorsIDs as ids } from './testIds';

const control = controlWorld(worldUrl);
afterEach(() => control.setScenario('price-alerts', 'normal'));

const type = async (digits: string) => {
  for (const digit of digits) await page.getByRole('button', { name: digit, exact: true }).click();
};

async function openAlerts() {
  await renderFeature({ screens: PRICE_ALERT_SCREENS });
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  NavigationHolder.navigation?.navigate(RouteNames.MANAGE_PRICE_ALERTS, {
    assetId: 'eip155:1/slip44:60',
    symbol: 'ETH',
  });
  await press(Gate.FEATURE_GATE_TURN_ON_BUTTON);
  await expect.element(page.getByTestId(Gate.FEATURE_GATE_SHEET)).not.toBeInTheDocument();
}

it('switches on notifications for an alert, keeps the form when saving fails, and lists, changes and deletes the alert', async () => {
  await openAlerts();

  await press(ids.NEW);
  await type('3400');
  await control.setScenario('price-alerts', 'down');
  await press(ids.SAVE);
  await expect.element(page.getByText('The alert was not saved. Try again.')).toBeVisible();
  await control.setScenario('price-alerts', 'normal');
  await press(ids.SAVE);
  await expect.element(page.getByText('Reaches $3,400.00')).toBeVisible();

  // An alert that has fired is off. Changing it switches it on again.
  const toggle = page.getByRole('switch');
  await toggle.click();
  await expect.element(toggle).not.toBeChecked();
  await page.getByText('Reaches $3,400.00').click();
  await page.getByText('Every time').click();
  await press(ids.SAVE);
  await expect.element(page.getByText('Every time')).toBeVisible();
  await expectRoute(RouteNames.MANAGE_PRICE_ALERTS);
  await expect.element(toggle).toBeChecked();

  await page.getByRole('button', { name: 'Delete the alert "Reaches $3,400.00"' }).click();
  await expectRoute(RouteNames.WALLET_VIEW);
});

it('shows the change that the back end made although its answer was lost', async () => {
  await openAlerts();
  await press(ids.NEW);
  await type('3500');
  await control.setScenario('price-alerts', 'answer-lost', { only: '/alerts/price' });
  await press(ids.SAVE);
  await expectRoute(RouteNames.MANAGE_PRICE_ALERTS);
  const row = page.getByText('Reaches $3,500.00');
  await expect.element(row).toBeVisible();
  expect(row.elements()).toHaveLength(1);

  const toggle = page.getByRole('switch');
  await toggle.click();
  await expect.poll(() => control.readRequests('price-alerts').then((requests) => requests.at(-1)?.method)).toBe('GET');
  await expect.element(toggle).not.toBeChecked();
});
