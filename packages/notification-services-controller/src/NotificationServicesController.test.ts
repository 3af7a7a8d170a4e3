import type {
  AuthenticatedUserStorageServiceActions,
  NotificationPreferences,
} from '@nembra/authenticated-user-storage';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import { stopClock, TestRootMessenger } from '@nembra/test-kit';
import { beforeEach, expect, it, vi } from 'vitest';
import { ACCOUNTS_UPDATE_DEBOUNCE_TIME_MS, NotificationServicesController } from './NotificationServicesController';
import type { NotificationServicesPushControllerActions, NotificationServicesPushControllerEvents } from './push/types';
import { createMockMoxelNotification, createMockNotificationEthReceived } from './records/samples';
import type {
  NotificationServicesControllerActions,
  NotificationServicesControllerEvents,
  NotificationServicesControllerMessenger,
} from './types';

const [FIRST, SECOND] = ['0x70997970C51812dc3A010C7d01b50e0d17dc79C8', '0x3C44CdDdB6a900fa2b585dd299e03d12FA4293BC'];
const MONEY = '0x90F79bf6EB2c4f870365E785982E1f101E93b906';

let preferences: NotificationPreferences | null;
let isStorageDown: boolean;
let accounts: string[];
let answers: Record<string, unknown>;
let asked: string[];
let controller: NotificationServicesController;
let root: TestRootMessenger<
  | AuthenticatedUserStorageServiceActions
  | AuthenticationControllerActions
  | KeyringControllerActions
  | NotificationServicesControllerActions
  | NotificationServicesPushControllerActions,
  KeyringControllerEvents | NotificationServicesControllerEvents | NotificationServicesPushControllerEvents
>;

const keyrings = () => ({
  isUnlocked: true,
  keyrings: [
    { type: 'HD Key Tree', accounts, metadata: { id: 'one', name: '' } },
    { type: 'Money Keyring', accounts: [MONEY], metadata: { id: 'two', name: '' } },
  ],
});
const enabledAccounts = () =>
  preferences?.walletActivity.accounts.filter(({ enabled }) => enabled).map(({ address }) => address);
const settle = () => vi.advanceTimersByTimeAsync(ACCOUNTS_UPDATE_DEBOUNCE_TIME_MS);

stopClock();
beforeEach(() => {
  preferences = null;
  isStorageDown = false;
  accounts = [FIRST];
  asked = [];
  answers = { '/api/v1/notifications': [createMockNotificationEthReceived()], '/api/v1/switches': [] };
  root = new TestRootMessenger();
  const needStorage = () => {
    if (isStorageDown) throw new Error('The service does not answer');
  };
  root.answer({
    'KeyringController:getState': keyrings as never,
    'AuthenticationController:isSignedIn': () => true,
    'AuthenticationController:getBearerToken': async () => 'bearer',
    'AuthenticatedUserStorageService:getNotificationPreferences': async () => {
      needStorage();
      return preferences;
    },
    'AuthenticatedUserStorageService:changeNotificationPreferences': async (change) => {
      needStorage();
      preferences = (await change(preferences)) ?? preferences;
    },
    'NotificationServicesPushController:enablePushNotifications': async () => undefined,
    'NotificationServicesPushController:disablePushNotifications': async () => undefined,
    'NotificationServicesPushController:subscribeToPushNotifications': async () => undefined,
    'NotificationServicesPushController:addPushNotificationLinks': async () => undefined,
    'NotificationServicesPushController:deletePushNotificationLinks': async () => undefined,
  });
  controller = new NotificationServicesController({
    messenger: root.createChild('NotificationServicesController', {
      actions: [
        'KeyringController:getState',
        'AuthenticationController:isSignedIn',
        'AuthenticationController:performSignIn',
        'AuthenticationController:getBearerToken',
        'AuthenticatedUserStorageService:getNotificationPreferences',
        'AuthenticatedUserStorageService:changeNotificationPreferences',
        'NotificationServicesPushController:enablePushNotifications',
        'NotificationServicesPushController:disablePushNotifications',
        'NotificationServicesPushController:subscribeToPushNotifications',
        'NotificationServicesPushController:addPushNotificationLinks',
        'NotificationServicesPushController:deletePushNotificationLinks',
      ],
      events: [
        'KeyringController:stateChange',
        'KeyringController:lock',
        'KeyringController:unlock',
        'NotificationServicesPushController:onNewNotifications',
      ],
    }) as NotificationServicesControllerMessenger,
    env: {
      featureAnnouncements: { platform: 'mobile', accessToken: '', spaceId: '', platformVersion: '1.0.0' },
      locale: () => 'en',
      notificationsUrl: 'https://notifications.example',
      contentUrl: '',
      async fetchFunction(url) {
        const { pathname } = new URL(url);
        asked.push(pathname);
        if (!(pathname in answers)) return new Response('{}', { status: 500 });
        return new Response(JSON.stringify(answers[pathname]));
      },
    },
  });
  controller.init();
});

it.each([
  { told: [], enabled: [FIRST, SECOND] },
  { told: [SECOND], enabled: [SECOND] },
])(
  'starts with the accounts that the back end already has ($told.length), or with all if there are none',
  async ({ told, enabled }) => {
    accounts = [FIRST, SECOND];
    answers['/api/v1/switches'] = told.map((address) => ({ address, enabled: true }));
    await controller.enableNembraNotifications();
    expect(enabledAccounts()).toEqual(enabled.map((address) => address.toLowerCase()));
    expect(await controller.checkAccountsPresence([FIRST])).toEqual({ [FIRST]: enabled.includes(FIRST) });
  },
);

it.each([true, false])('sends offers only to users who have agreed: %s', async (hasMarketingConsent) => {
  await controller.enableNembraNotifications({ hasMarketingConsent, productAnnouncementEnabled: true });
  expect(preferences?.marketing).toEqual({
    pushNotificationsEnabled: hasMarketingConsent,
    inAppNotificationsEnabled: hasMarketingConsent,
  });
});

it('does not notify of the moves between the money account and its vault', async () => {
  await controller.enableNembraNotifications();
  expect(enabledAccounts()).toEqual([FIRST.toLowerCase()]);
});

it('keeps the user’s existing preferences, also when they cannot be read', async () => {
  await controller.enableNembraNotifications();
  await controller.disableAccounts([FIRST]);
  const chosen = preferences;
  await controller.disableNotificationServices();
  isStorageDown = true;
  await expect(controller.enableNembraNotifications()).rejects.toThrow('Unable to enable notifications');
  isStorageDown = false;
  await controller.enableNembraNotifications();
  expect(preferences).toBe(chosen);
  expect(controller.state.isNotificationServicesEnabled).toBe(true);
});

it('enables notifications for a later account, if necessary after the next unlock, and disables a removed one', async () => {
  await controller.enableNembraNotifications();
  accounts = [FIRST, SECOND];
  isStorageDown = true;
  root.publishAs('KeyringController:stateChange', keyrings() as never, []);
  await settle();
  expect(enabledAccounts()).toEqual([FIRST.toLowerCase()]);
  isStorageDown = false;
  root.publishAs('KeyringController:unlock');
  await settle();
  expect(enabledAccounts()).toEqual([FIRST, SECOND].map((address) => address.toLowerCase()));
  accounts = [SECOND];
  root.publishAs('KeyringController:stateChange', keyrings() as never, []);
  await settle();
  expect(enabledAccounts()).toEqual([SECOND.toLowerCase()]);
});

it('does not notify about an account that was removed while notifications were off', async () => {
  accounts = [FIRST, SECOND];
  await controller.enableNembraNotifications();
  await controller.disableNotificationServices();
  accounts = [FIRST];
  isStorageDown = true;
  await expect(controller.enableNembraNotifications()).rejects.toThrow();
  isStorageDown = false;
  await controller.enableNembraNotifications();
  expect(enabledAccounts()).toEqual([FIRST.toLowerCase()]);
});

it('removes the phone’s link to an account that was switched off on another phone', async () => {
  const unlink = vi.fn(async () => undefined);
  root.answer({ 'NotificationServicesPushController:deletePushNotificationLinks': unlink });
  accounts = [FIRST, SECOND];
  await controller.enableNembraNotifications();
  const { walletActivity } = preferences!;
  const chosen = accounts.map((address) => ({ address, enabled: address === FIRST }));
  preferences = { ...preferences!, walletActivity: { ...walletActivity, accounts: chosen } };
  await controller.renewPushRegistration();
  expect(unlink.mock.calls).toEqual([[[SECOND]]]);
});

it('keeps the link to an account that is switched on while the phone is still registering', async () => {
  accounts = [FIRST, SECOND];
  await controller.enableNembraNotifications();
  await controller.disableAccounts([SECOND]);
  const unlink = vi.fn(async () => undefined);
  let finish = () => {};
  const registration = new Promise<void>((resolve) => {
    finish = resolve;
  });
  root.answer({
    'NotificationServicesPushController:enablePushNotifications': () => registration,
    'NotificationServicesPushController:deletePushNotificationLinks': unlink,
  });
  const renewal = controller.renewPushRegistration();
  await settle();
  await controller.enableAccounts([SECOND]);
  finish();
  await renewal;
  expect(unlink).not.toHaveBeenCalled();
});

it('keeps its list while the service is down, and marks as read only what the service has accepted', async () => {
  await controller.enableNembraNotifications();
  await controller.updateNembraNotificationsList(createMockMoxelNotification());
  await controller.fetchAndUpdateNembraNotifications();
  const list = controller.state.nembraNotificationsList;
  expect(list.map(({ type }) => type).sort()).toEqual(['eth_received', 'moxel']);
  answers = {};
  await expect(controller.fetchAndUpdateNembraNotifications()).rejects.toThrow('status 500');
  expect(controller.state.nembraNotificationsList).toEqual(list);
  await controller.markNembraNotificationsAsRead(list);
  const readTypes = controller.state.nembraNotificationsList.filter(({ isRead }) => isRead).map(({ type }) => type);
  expect(readTypes).toEqual(['moxel']);
  await controller.disableNotificationServices();
  expect(controller.state.nembraNotificationsList.map(({ type }) => type)).toEqual(['moxel']);
});

it('fetches the list only once more, however many pushes have arrived meanwhile', async () => {
  await controller.enableNembraNotifications();
  asked = [];
  for (let count = 0; count < 4; count++) root.publishAs('NotificationServicesPushController:onNewNotifications');
  await settle();
  expect(asked).toEqual(['/api/v1/notifications', '/api/v1/notifications']);
});

it('keeps the result of a later fetch when an earlier one answers after it', async () => {
  await controller.enableNembraNotifications();
  const arrived = answers['/api/v1/notifications'];
  answers['/api/v1/notifications'] = [];
  let goOn = () => {};
  const gate = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  root.answer({ 'AuthenticatedUserStorageService:getNotificationPreferences': () => gate.then(() => preferences) });
  const earlier = controller.fetchAndUpdateNembraNotifications();
  await settle();
  root.answer({ 'AuthenticatedUserStorageService:getNotificationPreferences': async () => preferences });
  answers['/api/v1/notifications'] = arrived;
  await controller.fetchAndUpdateNembraNotifications();
  goOn();
  await earlier;
  expect(controller.state.nembraNotificationsList).toHaveLength(1);
});

it('stays off when it is switched off while the user is being signed in', async () => {
  let signIn = () => {};
  root.answer({
    'AuthenticationController:isSignedIn': () => false,
    'AuthenticationController:performSignIn': () =>
      new Promise<void>((resolve) => {
        signIn = resolve;
      }),
  });
  const enabling = controller.enableNembraNotifications();
  await controller.disableNotificationServices();
  signIn();
  await enabling;
  expect(controller.state.isNotificationServicesEnabled).toBe(false);
});

it('shows nothing of a removed wallet in the next one, whatever was in progress', async () => {
  accounts = [FIRST, SECOND];
  await controller.enableNembraNotifications();
  let goOn = () => {};
  const gate = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  root.answer({
    'AuthenticatedUserStorageService:changeNotificationPreferences': async (change) => {
      await gate;
      preferences = (await change(preferences)) ?? preferences;
    },
  });
  accounts = [FIRST];
  root.publishAs('KeyringController:stateChange', keyrings() as never, []);
  await settle();
  const creating = controller.createOnChainTriggers().catch(() => undefined);
  await settle();
  await controller.clearState();
  preferences = null;
  goOn();
  await creating;
  await settle();
  expect(preferences).toBeNull();
  expect(controller.state.subscriptionAccountsSeen).toEqual([]);
});
