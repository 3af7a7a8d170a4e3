import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterAll, expect, it, vi } from 'vitest';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { worldUrl } from '~/test/worldUrl';
import { useNotificationHandler } from './useNotificationHandler';

const control = controlWorld(worldUrl);
afterAll(() => control.setScenario('notifications', 'normal'));

function Home() {
  useNotificationHandler();
  return null;
}

it('leads from a pressed push to its entry, but not before the unlock', async () => {
  await control.setScenario('notifications', 'every-kind');
  const { store } = await startSignedInWallet();
  const { KeyringController, NotificationServicesController, RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await NotificationServicesController.enableNembraNotifications();
  await NotificationServicesController.fetchAndUpdateNembraNotifications();
  const entry = NotificationServicesController.state.nembraNotificationsList.find(
    ({ type }) => type === 'eth_received',
  )!;
  EngineService.flushState();

  const screen = await renderScreen(Home, { store });
  await KeyringController.setLocked();
  EngineService.flushState();
  const data = { notification_id: entry.id, notification_type: 'wallet_activity' };
  simulatedPhone.set({ shownPushes: [{ id: 'push', title: 'Received', message: 'You received 0.8 ETH', data }] });
  simulatedPhone.pressPush('push');
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(screen.getRoute()?.name).toBe(RouteNames.WALLET_VIEW);

  await KeyringController.submitPassword(testWallets.funded.password);
  EngineService.flushState();
  await vi.waitFor(() =>
    expect(screen.getRoute()).toMatchObject({
      name: RouteNames.NOTIFICATIONS.DETAILS,
      params: { notification: { id: entry.id } },
    }),
  );
  await vi.waitFor(() => {
    const { nembraNotificationsList: list } = NotificationServicesController.state;
    expect(list.find(({ id }) => id === entry.id)?.isRead).toBe(true);
  });
});
