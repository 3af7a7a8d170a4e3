import { controlWorld } from 'local-world/control';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import {
  setCompletedOnboarding,
  setWalletHomeOnboardingSteps,
  setWalletHomeOnboardingStepsEligible,
} from '~/actions/onboarding';
import { Engine } from '~/core/Engine';
import { syncPushNotificationOsPermission } from '~/core/NotificationsService';
import { simulatedPhone } from '~/platform/simulated-phone';
import { Main } from '~/screens/Main';
import { selectIsPushPrePromptAnswered } from '~/selectors/notificationServices';
import { rehydrate } from '~/store/rootReducer';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { pushPrePromptSheet } from './prePromptHomeSheet';
import { PUSH_NOTIFICATION_SHEETS } from './routes';
import { NewUserSheetSelectorsIDs as ids } from './testIds';

const Home = () => <Main>{null}</Main>;

const control = controlWorld(worldUrl);
afterEach(() => control.setScenario('authenticated-user-storage', 'normal'));

async function openHomeOfNewUser({ isLed = false } = {}) {
  const tables = { main: () => ({ homeSheets: { pushPrePrompt: () => pushPrePromptSheet } }) };
  const { store } = await renderFeature({ home: Home, sheets: PUSH_NOTIFICATION_SHEETS, tables });
  store.dispatch(setCompletedOnboarding(true));
  store.dispatch(setWalletHomeOnboardingStepsEligible(isLed));
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  // In the prepared test wallets the question is already answered.
  store.dispatch(rehydrate({ pushPermission: { isOsPromptRequested: false, isPrePromptAnswered: false } }));
  return store;
}

it('does not ask while a new wallet is in its first steps', async () => {
  const store = await openHomeOfNewUser({ isLed: true });
  await new Promise((resolve) => setTimeout(resolve, 3000));
  await expect.element(page.getByTestId(ids.CONTAINER)).not.toBeInTheDocument();
  store.dispatch(setWalletHomeOnboardingSteps({ suppressedReason: 'completed', stepIndex: 2 }));
  await expect.element(page.getByTestId(ids.CONTAINER)).toBeVisible();
});

it('shows an error when notifications could not be switched on', async () => {
  await openHomeOfNewUser();
  await control.setScenario('authenticated-user-storage', 'failing');
  await press(ids.BUTTON_YES);
  const failure = page.getByText('Notifications could not be switched on. Try again.');
  await expect.element(failure).toBeVisible();
});

it('asks a new user once, and shows notifications only in the app while the phone refuses push', async () => {
  const store = await openHomeOfNewUser();
  const { NotificationServicesController, NotificationServicesPushController } = Engine.context;
  simulatedPhone.set({ allowsNotifications: false });
  await press(ids.BUTTON_YES);
  await vi.waitFor(() => expect(NotificationServicesController.state.isNotificationServicesEnabled).toBe(true));
  expect(NotificationServicesPushController.state.isPushEnabled).toBe(false);
  expect(selectIsPushPrePromptAnswered(store.getState())).toBe(true);

  simulatedPhone.set({ notificationPermission: 'authorized' });
  await syncPushNotificationOsPermission();
  expect(NotificationServicesPushController.state.isPushEnabled).toBe(true);
});
