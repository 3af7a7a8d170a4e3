/*
 * Runs the perps announcement through its life in a browser: not due at first, due once the flag
 * is overridden, and gone with a stored answer after the user declines.
 */
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { renderFeature } from '~/test/renderFeature';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { perpsAnnouncementSheet } from './index';
import { PERPS_SCREENS } from './routes';
import { PerpsAnnouncementSelectorsIDs as ids } from './testIds';

/**
 * Hooks run only inside a component, so this one writes the result of useIsDue to the page for the
 * test to read.
 */
function Due() {
  return <span data-testid="due">{String(perpsAnnouncementSheet.useIsDue())}</span>;
}

it('announces perps until the user answers, if the flag is on', async () => {
  // Registered before anything can fail, so the stored answer never leaks into another test.
  onTestFinished(() => KeyValueStorage.removeItem(StorageKeyNames.PERPS_GTM_MODAL_SHOWN));
  await renderFeature({ screens: PERPS_SCREENS, hosts: <Due /> });
  const { RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  // Checking for false first proves that the override below causes the change.
  await expect.element(page.getByTestId('due')).toHaveTextContent('false');
  RemoteFeatureFlagController.setFlagOverride('perpsGtmModalEnabled', { enabled: true, minimumVersion: '0.0.0' });
  await expect.element(page.getByTestId('due')).toHaveTextContent('true');

  perpsAnnouncementSheet.open(NavigationHolder.navigation!.navigate);
  await page.getByTestId(ids.DECLINE).click();
  await expect.element(page.getByTestId(ids.SHEET)).not.toBeInTheDocument();
  expect(KeyValueStorage.getItemSync(StorageKeyNames.PERPS_GTM_MODAL_SHOWN)).toBe('true');
});
