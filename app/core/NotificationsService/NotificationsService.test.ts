import { beforeEach, expect, it } from 'vitest';
import type { NotificationPermission } from '~/platform/notifications';
import { simulatedPhone } from '~/platform/simulated-phone';
import { NotificationsService } from './index';

beforeEach(() => simulatedPhone.restoreDefaults());

it.each<{ status: NotificationPermission; allows?: boolean; blocked?: string[]; silently: string; asking: string }>([
  { status: 'not-determined', silently: 'authorized', asking: 'authorized' },
  { status: 'not-determined', allows: false, silently: 'authorized', asking: 'denied' },
  { status: 'denied', silently: 'denied', asking: 'denied' },
  { status: 'authorized', blocked: ['DEFAULT_NOTIFICATION_CHANNEL_ID'], silently: 'authorized', asking: 'authorized' },
  { status: 'provisional', silently: 'authorized', asking: 'authorized' },
])('$status, allowing $allows: $silently without asking, otherwise $asking', async (given) => {
  const { status, allows = true, blocked = [], silently, asking } = given;
  simulatedPhone.set({ notificationPermission: status, allowsNotifications: allows, blockedChannels: blocked });
  expect(await NotificationsService.getAllPermissions(false)).toEqual({ permission: silently });
  const isReached = status === 'authorized' || status === 'provisional';
  expect((await NotificationsService.getBlockedNotifications()).size).toBe(isReached ? blocked.length : 2);
  expect(await NotificationsService.getAllPermissions()).toEqual({ permission: asking });
});
