import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { Pressable } from 'react-native';
import { afterAll, expect, it, onTestFinished, vi } from 'vitest';
import { PushNotificationPermissionFallback } from '~/components/UI/PushNotifications';
import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { rehydrate } from '~/store/rootReducer';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { Empty, renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { worldUrl } from '~/test/worldUrl';
import { useNotificationHandler } from './useNotificationHandler';
import { usePushNotificationsToggle } from './usePushNotificationsToggle';

const control = controlWorld(worldUrl);
afterAll(() => control.setScenario('notifications', 'normal'));

function Home() {
  useNotificationHandler();
  return null;
}

function Settings() {
  const { togglePushNotification } = usePushNotificationsToggle();
  return (
    <>
      <PushNotificationPermissionFallback />
      <Pressable testID="off" style={{ width: 50, height: 50 }} onPress={() => void togglePushNotification(false)} />
    </>
  );
}

it('opens the entry of a pressed push notification, but only after the unlock', async () => {
  await control.setScenario('notifications', 'every-kind');
  const screens = { [RouteNames.NOTIFICATIONS.DETAILS]: { getComponent: () => Empty } };
  await renderFeature({ home: Home, screens });
  const { KeyringController, NotificationServicesController, RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await NotificationServicesController.enableNembraNotifications();
  await NotificationServicesController.fetchAndUpdateNembraNotifications();
  const entry = NotificationServicesController.state.nembraNotificationsList.find(
    ({ type }) => type === 'eth_received',
  )!;
  EngineService.flushState();

  // This screen is outside of the entry's navigator.
  NavigationHolder.navigation?.navigate(RouteNames.WEBVIEW.MAIN);
  await expectRoute(RouteNames.WEBVIEW.MAIN);
  await KeyringController.setLocked();
  EngineService.flushState();
  const data = { notification_id: entry.id, notification_type: 'wallet_activity' };
  simulatedPhone.set({ shownPushes: [{ id: 'push', title: 'Received', message: 'You received 0.8 ETH', data }] });
  simulatedPhone.pressPush('push');
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(getRouteName()).toBe(RouteNames.WEBVIEW.MAIN);

  await KeyringController.submitPassword(testWallets.funded.password);
  EngineService.flushState();
  await vi.waitFor(() =>
    expect(NavigationHolder.navigation?.getCurrentRoute()).toMatchObject({
      name: RouteNames.NOTIFICATIONS.DETAILS,
      params: { notification: { id: entry.id } },
    }),
  );
  await vi.waitFor(() => {
    const { nembraNotificationsList: list } = NotificationServicesController.state;
    expect(list.find(({ id }) => id === entry.id)?.isRead).toBe(true);
  });
});

it('marks a notification as read when its push opens a link', async () => {
  // Only the whole app opens the link. It would do so in a later test.
  onTestFinished(() => AppStateEventProcessor.clearPendingDeeplink());
  await control.setScenario('notifications', 'every-kind');
  // Other tests read those of the usual wallet.
  await renderFeature({ home: Home }, testWallets.manyAccounts);
  const { NotificationServicesController, RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await NotificationServicesController.enableNembraNotifications();
  await NotificationServicesController.fetchAndUpdateNembraNotifications();
  EngineService.flushState();
  const find = () =>
    NotificationServicesController.state.nembraNotificationsList.find(({ type }) => type === 'platform')!;
  expect(find().isRead).toBe(false);
  const data = {
    notification_id: find().id,
    notification_type: 'price_alert',
    deeplink: 'https://link.vornel.example/home',
  };
  simulatedPhone.set({ shownPushes: [{ id: 'push', title: 'ETH', message: 'It costs 2000 USD now.', data }] });
  simulatedPhone.pressPush('push');
  await vi.waitFor(() => expect(find().isRead).toBe(true));
});

it('does not enable push notifications again right after the user has disabled them', async () => {
  const { store } = await startSignedInWallet();
  const {
    NotificationServicesController: services,
    NotificationServicesPushController: push,
    RemoteFeatureFlagController: flags,
  } = Engine.context;
  await flags.updateRemoteFeatureFlags();
  flags.setFlagOverride('prePushPromptVariant', 'push_permission');
  simulatedPhone.set({ notificationPermission: 'authorized' });
  await services.enableNembraNotifications();
  await vi.waitFor(() => expect(push.state.isPushEnabled).toBe(true));
  store.dispatch(rehydrate({ pushPermission: { isOsPromptRequested: false, isPrePromptAnswered: false } }));
  EngineService.flushState();

  await renderScreen(Settings, { store });
  await press('off');
  await vi.waitFor(() => expect(push.state.isPushEnabled).toBe(false));
  EngineService.flushState();
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(push.state.isPushEnabled).toBe(false);
  expect(services.state.isPushSwitchedOff).toBe(true);
});
