import type { InternalAccount } from '@nembra/primitives';
import { createSampleAccount } from '@nembra/test-kit';
import { runSaga, stdChannel } from 'redux-saga';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { lockedApp } from '~/actions/user';
import { EngineHolder } from '~/core/Engine/holder';
import { cancelBulkLink, resumeBulkLink, startBulkLink } from '~/reducers/rewards';
import { createStore } from '~/store/createStore';
import { rewardsBulkLinkSaga } from './rewardsBulkLinkAccountGroups';

const accounts = Array.from({ length: 45 }, (_, index) =>
  createSampleAccount({ id: `${index}`, address: `0x${String(index + 1).padStart(40, '0')}` }),
);

let store: ReturnType<typeof createStore>;
let channel: ReturnType<typeof stdChannel>;
let candidate: string | null;
let linked: Set<string>;
/** Decides on the result of linking an account. */
let onLink: (account: InternalAccount, position: number) => unknown;
const announce = vi.fn();
const dispatch = (action: { type: string }) => {
  store.dispatch(action);
  channel.put(action);
};

beforeEach(() => {
  store = createStore();
  channel = stdChannel();
  candidate = 'one';
  linked = new Set();
  onLink = () => undefined;
  announce.mockClear();
  let position = 0;
  const RewardsController = {
    getCandidateSubscriptionId: async () => candidate,
    getOptInStatus: async ({ addresses }: { addresses: string[] }) => ({
      ois: addresses.map((one) => linked.has(one)),
    }),
    isOptInSupported: ({ id }: InternalAccount) => id !== '7',
    announceLinkedAccounts: announce,
    async linkAccountToSubscriptionCandidate(account: InternalAccount, isLast: boolean) {
      position += 1;
      await onLink(account, position);
      expect(linked.has(account.address)).toBe(false);
      linked.add(account.address);
      if (isLast) announce();
      return true;
    },
  };
  const groups = { group: { accounts: accounts.map(({ id }) => id) } };
  const context = {
    RewardsController,
    AccountTreeController: { state: { accountTree: { wallets: { wallet: { groups } } } } },
    AccountsController: { getAccounts: () => accounts },
  };
  vi.spyOn(EngineHolder, 'context', 'get').mockReturnValue(context as never);
  vi.spyOn(EngineHolder, 'isRunning', 'get').mockReturnValue(true);
  runSaga({ channel, dispatch, getState: store.getState }, rewardsBulkLinkSaga);
});
afterEach(() => vi.restoreAllMocks());

const progress = () => store.getState().rewards.bulkLink;
const settle = (status: string) => vi.waitFor(() => expect(progress().status).toBe(status), 30_000);

it('links all eligible accounts one after another, and announces them in batches', async () => {
  dispatch(startBulkLink());
  dispatch(startBulkLink());
  await settle('completed');
  expect(progress()).toEqual({ status: 'completed', total: 44, linked: 44, failed: 0 });
  expect(announce.mock.calls.length).toBeLessThan(6);
});

it.each([
  { when: 'its user stops it', stop: () => dispatch(cancelBulkLink()) },
  { when: 'the wallet is locked', stop: () => dispatch(lockedApp()) },
  {
    when: 'another subscription is shown',
    stop() {
      candidate = 'two';
    },
  },
])('can be resumed after $when, and links no account twice', async ({ stop }) => {
  onLink = (_, position) => position === 12 && stop();
  dispatch(startBulkLink());
  await settle('interrupted');
  await vi.waitFor(() => expect(linked.size).toBe(12));
  expect(announce).toHaveBeenCalled();

  candidate = 'one';
  dispatch(resumeBulkLink());
  await settle('completed');
  expect(linked.size).toBe(44);
  expect(progress()).toMatchObject({ total: 44, linked: 44, failed: 0 });
});

it('counts a failed link and goes on, and can run again after a complete failure', async () => {
  candidate = null;
  dispatch(startBulkLink());
  await settle('failed');
  candidate = 'one';
  onLink = (_, position) => {
    if (position === 3) throw new Error('No answer');
  };
  dispatch(startBulkLink());
  await settle('completed');
  expect(progress()).toMatchObject({ linked: 43, failed: 1 });
});
