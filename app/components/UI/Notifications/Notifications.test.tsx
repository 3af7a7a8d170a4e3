import { Box, Button, Container, Footer, Text } from '@nembra/moxel-sdk';
import { ContentType } from '@nembra/moxel-utils';
import {
  createMockNotificationERC20Received,
  createMockNotificationERC721Received,
  processAPINotifications,
} from '@nembra/notification-services-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import { afterAll, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { links } from '~/platform/links';
import { selectUnreadNotificationsCount } from '~/selectors/notificationServices';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { createMenuItem } from './kinds/NotificationComponentState';
import { NOTIFICATION_SCREENS } from './routes';
import { NotificationDetailsViewSelectorsIDs as Details, NotificationsViewSelectorsIDs as View } from './testIds';

const control = controlWorld(worldUrl);
afterAll(() => control.setScenario('notifications', 'normal'));

async function openList() {
  const rendered = await renderFeature({ screens: NOTIFICATION_SCREENS });
  const { NotificationServicesController, RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  NavigationHolder.navigation?.navigate(RouteNames.NOTIFICATIONS.VIEW);
  await expect.element(page.getByTestId(View.DISABLED_NOTIFICATIONS_CONTAINER)).toBeVisible();
  await page.getByTestId(View.ENABLE_NOTIFICATIONS_BUTTON).click();
  await expect.element(page.getByText('Received 0.8 ETH')).toBeVisible();
  return { ...rendered, list: () => NotificationServicesController.state.nembraNotificationsList };
}

it('opens the right page for each kind, and marks all as read', async () => {
  await control.setScenario('notifications', 'every-kind');
  const { list } = await openList();
  const navigation = NavigationHolder.navigation!;
  const kinds = [
    'eth_received',
    'erc721_sent',
    'nembra_swap_completed',
    'lido_stake_completed',
    'features_announcement',
  ];
  expect(new Set(list().map(({ type }) => type)).size).toBe(17);
  for (const notification of list().filter(({ type }) => kinds.includes(type))) {
    navigation.navigate(RouteNames.NOTIFICATIONS.DETAILS, { notification });
    await expect.element(page.getByTestId(Details.TITLE)).toHaveTextContent(/\w/);
    await page.getByTestId(Details.BACK_BUTTON).click();
    await expect.element(page.getByTestId(Details.TITLE)).not.toBeInTheDocument();
  }
  await page.getByTestId(View.MARK_ALL_AS_READ).click();
  await vi.waitFor(() => expect(list().every(({ isRead }) => isRead)).toBe(true));
  await expect.element(page.getByTestId(View.MARK_ALL_AS_READ)).not.toBeInTheDocument();
});

it('ignores untrusted links in an invalid record, and shows the others', async () => {
  await control.setScenario('notifications', 'every-kind');
  const { list } = await openList();
  const open = vi.spyOn(links, 'open').mockResolvedValue();
  await control.setScenario('notifications', 'odd');
  await Engine.context.NotificationServicesController.fetchAndUpdateNembraNotifications();
  EngineService.flushState();
  expect(list().length).toBeGreaterThan(3);
  await expect.element(page.getByText(/^Not verified · To 0x3C44/)).toBeVisible();
  const press = (name: string) => page.getByText(name, { exact: true }).click();
  await press('script');
  await press('plain-http');
  expect(open).not.toHaveBeenCalled();
  await press('look-alike');
  expect(open.mock.calls).toEqual([['https://evil.example/?https://link.vornel.example/home']]);
});

it('calls tokens and NFTs without a sender newly created, as Activity does', () => {
  const wording = { nameOf: (address: string) => address, write: (amount: string) => amount };
  const records = [createMockNotificationERC20Received(), createMockNotificationERC721Received()];
  const texts = records.map((record) => {
    record.payload.data.from = ZERO_ADDRESS;
    return createMenuItem(processAPINotifications(record), wording)?.description.start;
  });
  expect(texts).toEqual([
    expect.stringMatching(/^\$8,38.* · newly created$/),
    expect.stringMatching(/. · newly created$/),
  ]);
});

it('lists what a Moxel reports although notifications are off, since the menu counts it', async () => {
  const { store } = await renderFeature({ screens: NOTIFICATION_SCREENS });
  const { NotificationServicesController, RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await NotificationServicesController.updateNembraNotificationsList({
    type: 'moxel',
    readDate: null,
    data: { origin: 'npm:@lantern/moxel', message: 'The tide is high' },
  });
  EngineService.flushState();
  expect(selectUnreadNotificationsCount(store.getState())).toBe(1);
  NavigationHolder.navigation?.navigate(RouteNames.NOTIFICATIONS.VIEW);
  await expect.element(page.getByTestId(View.ENABLE_NOTIFICATIONS_BUTTON)).toBeVisible();
  await page.getByText('The tide is high').click();
  await expect.element(page.getByTestId(Details.TITLE)).toHaveTextContent('@lantern/moxel');
  await vi.waitFor(() => expect(selectUnreadNotificationsCount(store.getState())).toBe(0));
});

it("keeps a Moxel's heading in its frame, below the name that the wallet shows, and renders its buttons", async () => {
  await renderFeature({ screens: NOTIFICATION_SCREENS });
  const { MoxelInterfaceController, NotificationServicesController, RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  const origin = 'npm:@lantern/moxel';
  const content = Container({
    children: [
      Box({ children: Text({ children: 'The tide is high' }) }),
      Footer({ children: Button({ name: 'share', children: 'Share' }) }),
    ],
  });
  const interfaceId = MoxelInterfaceController.createInterface(origin, content, undefined, ContentType.Notification);
  const detailedView = { title: 'Vornel Security', interfaceId };
  await NotificationServicesController.updateNembraNotificationsList({
    type: 'moxel',
    readDate: null,
    data: { origin, message: 'Look', detailedView },
  });
  EngineService.flushState();
  const [notification] = NotificationServicesController.state.nembraNotificationsList;
  NavigationHolder.navigation!.navigate(RouteNames.NOTIFICATIONS.DETAILS, { notification: notification! });
  await expect.element(page.getByTestId(Details.TITLE)).toHaveTextContent('@lantern/moxel');
  await expect.element(page.getByText('Vornel Security')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Share' })).toBeVisible();
});
