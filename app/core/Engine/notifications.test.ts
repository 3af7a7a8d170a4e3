import { testWallets } from 'local-world';
import { parseEther } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import type { RunningWallet } from '~/test/startEngine';

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const [own] = testWallets.funded.addresses;
const { password } = testWallets.funded;

let place: Awaited<ReturnType<typeof startAppWorld<[1]>>>;
let wallet: RunningWallet;
let phone: typeof import('~/platform/simulated-phone').simulatedPhone;

beforeAll(async () => {
  place = await startAppWorld(1);
  wallet = await (await import('~/test/startEngine')).startEngine();
  phone = (await import('~/platform/simulated-phone')).simulatedPhone;
  phone.set({ notificationPermission: 'authorized' });
});
afterAll(async () => {
  await wallet.Engine.destroyEngine();
  await place.world.stop();
});

const services = () => wallet.Engine.context.NotificationServicesController;
const list = () => services().state.nembraNotificationsList;
const readRegistrations = () =>
  place.control.run('push', 'readRegistrations', {}) as Promise<{ token: string; addresses: string[] }[]>;

async function pay(ether: string, to: `0x${string}` = own): Promise<`0x${string}`> {
  const [chain] = place.chains;
  const from = '0x00000000000000000000000000000000000a11ce';
  await chain.setBalance({ address: from, value: parseEther('100') });
  await chain.impersonateAccount({ address: from });
  return chain.sendTransaction({ account: from, to, value: parseEther(ether), chain: null });
}

it('notifies a locked wallet of a payment by one push, and shows it with the data of the chain', async () => {
  await services().enableNembraNotifications();
  // Until the wallet has heard that the phone is registered, it shows no push.
  await vi.waitFor(() =>
    expect(wallet.Engine.context.NotificationServicesPushController.state.isPushEnabled).toBe(true),
  );
  await wallet.Engine.context.KeyringController.setLocked();
  const hash = await pay('0.25');
  await vi.waitFor(async () => expect(await place.control.run('push', 'readSent', {})).toHaveLength(1));
  await vi.waitFor(() => expect(phone.settings.shownPushes).toHaveLength(1));
  expect(phone.settings.shownPushes[0]).toMatchObject({ message: 'You received 0.25 ETH' });

  await wallet.Engine.context.KeyringController.submitPassword(password);
  await services().fetchAndUpdateNembraNotifications();
  const received = list().find(({ type }) => type === 'eth_received');
  expect(received).toMatchObject({
    id: phone.settings.shownPushes[0]?.data.notification_id,
    isRead: false,
    payload: { tx_hash: hash, data: { from: '0x00000000000000000000000000000000000a11ce', amount: { eth: '0.25' } } },
  });
  expect(phone.settings.shownPushes).toHaveLength(1);

  await services().markNembraNotificationsAsRead([received!]);
  await services().fetchAndUpdateNembraNotifications();
  expect(list().find(({ id }) => id === received?.id)?.isRead).toBe(true);
});

it('fires an alert once when its price is crossed, a recurring one again, and one that is off never', async () => {
  const alerts = await import('~/core/PriceAlerts');
  const asset = 'eip155:1/slip44:60';
  const setPrice = async (dollars: number) => {
    await place.control.run('prices', 'setPrice', { symbol: 'ETH', dollars });
    await place.control.run('price-alerts', 'look', {});
  };
  await setPrice(2000);
  const create = async (threshold: number, recurring: boolean) => {
    const response = await alerts.createTargetAlert({ asset, threshold, currency: 'usd', recurring });
    alerts.assertOkResponse(response);
    return alerts.readPriceAlert(await response.json());
  };
  const once = await create(2100, false);
  await create(2200, true);
  const off = await create(2300, true);
  alerts.assertOkResponse(await alerts.updateAlertByType(off, { active: false }));
  phone.set({ shownPushes: [] });
  await setPrice(2500);
  await setPrice(2000);
  await vi.waitFor(() => expect(phone.settings.shownPushes).toHaveLength(3));
  expect(phone.settings.shownPushes.map(({ title }) => title).sort()).toEqual([
    'ETH reached 2100 USD',
    'ETH reached 2200 USD',
    'ETH reached 2200 USD',
  ]);
  const listed = alerts.readPriceAlerts(await (await alerts.fetchAlerts(asset)).json());
  expect(listed.find(({ id }) => id === once.id)?.active).toBe(false);
});

it('notifies of payments to an account that was added later', async () => {
  const { MultichainAccountService, KeyringController } = wallet.Engine.context;
  await MultichainAccountService.init();
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
  const added = KeyringController.state.keyrings[0]!.accounts.at(-1) as `0x${string}`;
  expect(added).not.toBe(own);
  phone.set({ shownPushes: [] });
  await vi.waitFor(async () =>
    expect((await readRegistrations()).flatMap(({ addresses }) => addresses.map((it) => it.toLowerCase()))).toContain(
      added.toLowerCase(),
    ),
  );
  await pay('0.3', added);
  await vi.waitFor(() => expect(phone.settings.shownPushes).toHaveLength(1));
});

it("follows what the owner changes in the phone's settings, but not against the wallet's own switch", async () => {
  const { syncPushNotificationOsPermission } = await import('~/core/NotificationsService');
  const push = wallet.Engine.context.NotificationServicesPushController;
  const setPermission = async (notificationPermission: 'authorized' | 'denied') => {
    phone.set({ notificationPermission });
    await syncPushNotificationOsPermission();
  };
  await setPermission('denied');
  expect(push.state.isPushEnabled).toBe(false);
  await setPermission('authorized');
  expect(push.state.isPushEnabled).toBe(true);
  await services().disablePushNotifications();
  await setPermission('denied');
  await setPermission('authorized');
  expect(push.state.isPushEnabled).toBe(false);
  await services().enablePushNotifications();
  expect(push.state.isPushEnabled).toBe(true);
});

it('sends nothing to the phone once notifications or outside services are switched off', async () => {
  const { toggleBasicFunctionality } = await import('~/actions/settings');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const push = wallet.Engine.context.NotificationServicesPushController;
  phone.set({ shownPushes: [] });
  ReduxService.store.dispatch(toggleBasicFunctionality(false));
  await vi.waitFor(() => expect(push.state.isPushEnabled).toBe(false));
  await pay('0.1');
  // Wait until this push was sent: once the phone is registered again, it would rightly show it.
  await vi.waitFor(async () =>
    expect((await place.control.run('push', 'readSent', {})).at(-1)).toMatchObject({ message: 'You received 0.1 ETH' }),
  );
  ReduxService.store.dispatch(toggleBasicFunctionality(true));
  await vi.waitFor(() => expect(push.state.isPushEnabled).toBe(true));
  await services().disableNotificationServices();
  await vi.waitFor(async () => expect(await readRegistrations()).toEqual([]));
  await pay('0.2');
  await services().fetchAndUpdateNembraNotifications();
  expect(list()).toEqual([]);
  expect(phone.settings.shownPushes).toEqual([]);
});

it('removes the old wallet from the phone, and the phone from the back end', async () => {
  const { resetState } = await import('./resetState');
  await services().enableNembraNotifications();
  await vi.waitFor(async () => expect(await readRegistrations()).toHaveLength(1));
  await services().fetchAndUpdateNembraNotifications();
  expect(list()).not.toEqual([]);
  await resetState();
  expect(await readRegistrations()).toEqual([]);
  expect(services().state).toMatchObject({
    isNotificationServicesEnabled: false,
    nembraNotificationsList: [],
    subscriptionAccountsSeen: [],
  });
});
