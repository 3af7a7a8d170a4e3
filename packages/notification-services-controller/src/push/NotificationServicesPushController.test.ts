import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import { stopClock, TestRootMessenger } from '@nembra/test-kit';
import { beforeEach, expect, it, vi } from 'vitest';
import { NotificationServicesPushController } from './NotificationServicesPushController';
import type {
  NotificationServicesPushControllerActions,
  NotificationServicesPushControllerEvents,
  NotificationServicesPushControllerMessenger,
} from './types';

type Sent = {
  method: string;
  body: { registration_token: { token: string }; replaces?: string; addresses?: string[] };
};

let isOnline: boolean;
/** The request arrives, but its response gets lost. */
let isDeaf: boolean;
let sent: Sent[];
let changeToken: (token: string) => void;
let push: (data: unknown) => boolean;
let controller: NotificationServicesPushController;
const heard = vi.fn();

stopClock();
beforeEach(() => {
  isOnline = true;
  isDeaf = false;
  sent = [];
  heard.mockClear();
  const root = new TestRootMessenger<
    AuthenticationControllerActions | NotificationServicesPushControllerActions,
    NotificationServicesPushControllerEvents
  >();
  root.answer({ 'AuthenticationController:getBearerToken': async () => 'bearer' });
  root.subscribe('NotificationServicesPushController:onNewNotifications', heard);
  controller = new NotificationServicesPushController({
    messenger: root.createChild('NotificationServicesPushController', {
      actions: ['AuthenticationController:getBearerToken'],
    }) as NotificationServicesPushControllerMessenger,
    configuration: {
      platform: 'mobile',
      url: 'https://push.example',
      async fetchFunction(_url, init) {
        if (!isOnline) throw new TypeError('Network request failed');
        sent.push({ method: init?.method ?? '', body: JSON.parse(String(init?.body)) });
        if (isDeaf) throw new TypeError('Network request failed');
        return new Response(null, { status: 204 });
      },
      line: {
        getToken: async () => 'first-token',
        deleteToken: async () => undefined,
        onTokenChange: (listener) => {
          changeToken = listener;
          return () => undefined;
        },
        onPush: (listener) => {
          push = listener;
          return () => undefined;
        },
      },
    },
  });
});

it('is off at once without a network, shows no push meanwhile, and repeats the removal until it succeeds', async () => {
  await controller.enablePushNotifications(['0xa']);
  expect(push({})).toBe(true);
  isOnline = false;
  await expect(controller.disablePushNotifications()).rejects.toThrow();
  expect(controller.state.isPushEnabled).toBe(false);
  expect(push({})).toBe(false);
  expect(heard).toHaveBeenCalledTimes(1);

  isOnline = true;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(sent.at(-1)).toEqual({ method: 'DELETE', body: { registration_token: { token: 'first-token' } } });
  const count = sent.length;
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(sent).toHaveLength(count);
});

it('stays off when it is switched off while it is being registered', async () => {
  const enabling = controller.enablePushNotifications(['0xa']);
  await Promise.all([enabling, controller.disablePushNotifications()]);
  expect(controller.state).toMatchObject({ isPushEnabled: false, isUpdatingFCMToken: false, tokenToRemove: '' });
  expect(sent.map(({ method }) => method)).toEqual(['POST', 'DELETE']);
});

it('moves its links to a new token', async () => {
  await controller.enablePushNotifications(['0xa']);
  changeToken('second-token');
  await vi.waitFor(() => expect(controller.state.fcmToken).toBe('second-token'));
  expect(sent.at(-1)?.body).toMatchObject({ registration_token: { token: 'second-token' }, replaces: 'first-token' });
});

it('removes a registration with an unknown result once the user switches off', async () => {
  isDeaf = true;
  await expect(controller.enablePushNotifications(['0xa'])).rejects.toThrow();
  isDeaf = false;
  expect(controller.state.isPushEnabled).toBe(false);
  await controller.disablePushNotifications();
  expect(sent.at(-1)).toEqual({ method: 'DELETE', body: { registration_token: { token: 'first-token' } } });
  expect(controller.state.tokenToRemove).toBe('');
});
