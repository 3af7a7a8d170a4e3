import { controlWorld } from 'local-world/control';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { appUpdates } from '~/platform/app-updates';
import { simulatedPhone } from '~/platform/simulated-phone';
import { UPDATE_SHEETS } from '~/screens/UpdateNeeded/routes';
import { OTAUpdatesModalSelectorsIDs as Modal } from '~/screens/UpdateNeeded/testIds';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { SettingsFlow } from '../routes';
import { AboutNembraSelectorsIDs as ids } from '../testIds';

const { setScenario } = controlWorld(worldUrl);

async function openAbout() {
  await renderFeature({
    screens: { [RouteNames.SETTINGS_VIEW]: { getComponent: () => SettingsFlow } },
    sheets: UPDATE_SHEETS,
  });
  onTestFinished(async () => void (await setScenario('updates', 'normal')));
  NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW, { screen: RouteNames.SETTINGS.ABOUT });
}

const status = () => page.getByTestId(ids.UPDATE_STATUS);

it('offers a restart only for an update with a valid signature, and runs none of its code before', async () => {
  await openAbout();
  const restart = vi.spyOn(appUpdates, 'restart').mockResolvedValue();
  for (const scenario of ['normal', 'empty']) {
    await setScenario('updates', scenario);
    await press(ids.UPDATE_BUTTON);
    await expect.element(status()).toHaveTextContent('You have the newest version.');
  }
  for (const scenario of ['unsigned', 'tampered', 'wrong', 'down', 'forged']) {
    await setScenario('updates', scenario);
    await expect(appUpdates.fetch(), scenario).rejects.toThrow();
  }
  await press(ids.UPDATE_BUTTON);
  await expect.element(status()).toHaveTextContent('No update was installed');
  simulatedPhone.set({ isOnline: false });
  await press(ids.UPDATE_BUTTON);
  await expect.element(status()).toHaveTextContent("You're offline.");
  simulatedPhone.set({ isOnline: true });
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

  for (const scenario of ['roll-back', 'new']) {
    await setScenario('updates', scenario);
    await press(ids.UPDATE_BUTTON);
    await press(Modal.RESTART_BUTTON);
    await expect.poll(() => restart.mock.calls.length, { message: scenario }).toBe(scenario === 'new' ? 2 : 1);
    await page.getByRole('button', { name: 'Not now' }).click();
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  }
  expect(globalThis).not.toHaveProperty('hasRunFetchedUpdate');
});
