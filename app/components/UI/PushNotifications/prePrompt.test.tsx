import { expect, it, vi } from 'vitest';
import { Engine } from '~/core/Engine';
import { syncPushNotificationOsPermission } from '~/core/NotificationsService';
import { simulatedPhone } from '~/platform/simulated-phone';
import { Main } from '~/screens/Main';
import { selectIsPushPrePromptAnswered } from '~/selectors/notificationServices';
import { rehydrate } from '~/store/rootReducer';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { pushPrePromptSheet } from './prePromptHomeSheet';
import { PUSH_NOTIFICATION_SHEETS } from './routes';
import { NewUserSheetSelectorsIDs as ids } from './testIds';

const Home = () => <Main>{null}</Main>;

it('asks a new user once, and notifies in the app alone for as long as the phone refuses', async () => {
  const tables = { main: () => ({ homeSheets: { pushPrePrompt: () => pushPrePromptSheet } }) };
  const { store } = await renderFeature({ home: Home, sheets: PUSH_NOTIFICATION_SHEETS, tables });
  const { NotificationServicesController, NotificationServicesPushController, RemoteFeatureFlagController } =
    Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  simulatedPhone.set({ allowsNotifications: false });
  // The ready wallets have been asked before.
  store.dispatch(rehydrate({ pushPermission: { isOsPromptRequested: false, isPrePromptAnswered: false } }));
  await press(ids.BUTTON_YES);
  await vi.waitFor(() => expect(NotificationServicesController.state.isNotificationServicesEnabled).toBe(true));
  expect(NotificationServicesPushController.state.isPushEnabled).toBe(false);
  expect(selectIsPushPrePromptAnswered(store.getState())).toBe(true);

  simulatedPhone.set({ notificationPermission: 'authorized' });
  await syncPushNotificationOsPermission();
  expect(NotificationServicesPushController.state.isPushEnabled).toBe(true);
});
