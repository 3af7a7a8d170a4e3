/*
 * Runs the storage service against a local back end: parallel writers, failing answers and
 * delegations. Each test builds its own phone and service, but they share one world from the first
 * test to the last, so requests and scenarios of one test can affect the next.
 */
import { controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { getAuthenticatedUserStorageServiceMessenger } from '~/core/Engine/controllers/authenticated-user-storage-service';
import { createTestPhone, OTHER_PHRASE } from '~/test/createTestPhone';
import { AuthenticatedUserStorageService, type NotificationPreferences } from './index';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
});
afterAll(() => world.stop());

async function setUp(phrase?: string) {
  const { root } = await createTestPhone({ worldUrl: world.url, phrase });
  const messenger = getAuthenticatedUserStorageServiceMessenger(root);
  return new AuthenticatedUserStorageService({ messenger, url: `${world.url}/authenticated-user-storage` });
}

const account = (address: string) => ({ address, enabled: true });

it('loses no change of two parallel writers, and keeps unknown fields', async () => {
  const service = await setUp();
  expect(await service.getNotificationPreferences()).toBeNull();
  const first: NotificationPreferences = { walletActivity: { accounts: [] }, later: { sound: 'bell' } };
  await service.putNotificationPreferences(first, 'mobile');
  // The document exists because of the write above, hence the `!`. The spread carries the unknown
  // field `later` into each new version.
  const add = (address: string) =>
    service.changeNotificationPreferences((document) => ({
      ...document!,
      walletActivity: { accounts: [...document!.walletActivity.accounts, account(address)] },
    }));
  // Each writer appends to the list it has read. If all three read at once, each would start from
  // the empty list, and the last write would leave a single account. The expected order also
  // requires that turns follow the order of the calls.
  await Promise.all(['0x1', '0x2', '0x3'].map(add));
  expect(await service.getNotificationPreferences()).toEqual({
    walletActivity: { accounts: ['0x1', '0x2', '0x3'].map(account) },
    later: { sound: 'bell' },
  });
  // Takes the first two PUT requests on record, so this test relies on running before the others
  // that write. The first is the full write as 'mobile', the second a change without a client
  // type, whose header must be absent.
  const [put, change] = (await control.readRequests('authenticated-user-storage')).filter(
    ({ method }) => method === 'PUT',
  );
  expect([put, change].map((request) => request?.headers?.['x-client-type'])).toEqual(['mobile', undefined]);

  // Another phrase means another user, who must not see the document written above.
  const stranger = await setUp(OTHER_PHRASE);
  expect(await stranger.getNotificationPreferences()).toBeNull();
});

it('never treats a failure as a missing document', async () => {
  const service = await setUp();
  await service.setAssetsWatchlist({ assets: ['eip155:1/slip44:60'], version: 1 });
  await control.setScenario('authenticated-user-storage', 'wrong');
  // push returns a number; void turns it into undefined, which the service takes as nothing to
  // store.
  const changes: unknown[] = [];
  await expect(service.changeAssetsWatchlist((list) => void changes.push(list))).rejects.toThrow();
  expect(changes).toEqual([]);
  // Needed for the read below and for the next test, which uses the same world.
  await control.setScenario('authenticated-user-storage', 'normal');
  expect(await service.getAssetsWatchlist()).toEqual({ assets: ['eip155:1/slip44:60'], version: 1 });
});

it('stores and revokes delegations', async () => {
  const service = await setUp();
  const [delegate, delegator, enforcer] = ['1', '2', '3'].map((digit) => `0x${digit.repeat(40)}` as const);
  const caveats = [{ enforcer: enforcer!, terms: '0x', args: '0x' } as const];
  const signed = { delegate: delegate!, delegator: delegator!, authority: '0x00', caveats, salt: '0x01' } as const;
  // The two differ only in their signature, so the test shows that revoking goes by it.
  const delegations = (['0xaa', '0xbb'] as const).map((signature) => ({ signedDelegation: { ...signed, signature } }));
  for (const delegation of delegations) await service.createDelegation(delegation);
  expect(await service.listDelegations()).toEqual(delegations);
  await service.revokeDelegation(delegations[0]!);
  expect(await service.listDelegations()).toEqual([delegations[1]]);
});
