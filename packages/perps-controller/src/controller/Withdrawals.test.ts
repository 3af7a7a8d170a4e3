/*
 * Follows withdrawals from request to completion or loss, against a stopped clock, a fake chain
 * and a host that mutates plain state. `open` builds the state and the class under test, `entry`
 * builds ledger records, and `received` holds the transfers that the fake provider reports. The
 * cases feed histories to `readHistory`, move the clock and compare the requests left in the
 * state.
 */
import { sampleAccount, setClockAhead, stopClock, TEST_TIME } from '@nembra/test-kit';
import { beforeEach, expect, it } from 'vitest';
import type { PerpsUserHistoryItem } from '../types/records';
import type { PerpsHost } from './host';
import { getDefaultPerpsControllerState, type PerpsWithdrawalRequest } from './state';
import { Withdrawals } from './Withdrawals';

const MINUTE = 60_000;
const clock = stopClock();
const { address } = sampleAccount;

/** The transfers that have arrived on chain. */
let received: bigint[] = [];
/**
 * Pads to 64 hex digits, one 32-byte word, the form of topics and amounts in logs: '0x2' becomes
 * 63 zeros and a 2.
 */
const toWord = (value: bigint | string) => `0x${BigInt(value).toString(16).padStart(64, '0')}`;
const provider = {
  request: async ({ method }: { method: string }) => {
    // Anything but a log search is answered with the sum received, which serves as the token
    // balance.
    if (method !== 'eth_getLogs') return toWord(received.reduce((sum, amount) => sum + amount, 0n));
    const topics = [
      '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef',
      toWord('0x2'),
      toWord(address),
    ];
    // All logs share one transaction hash, so only `logIndex` tells them apart. It follows the
    // position in `received`, so a case should append and not reorder.
    return received.map((amount, index) => ({
      address: '0x1',
      topics,
      data: toWord(amount),
      transactionHash: '0xabc',
      logIndex: `0x${index}`,
    }));
  },
};
beforeEach(() => {
  received = [];
});
const answers: Record<string, unknown> = {
  'AccountTreeController:getAccountsFromSelectedAccountGroup': [sampleAccount],
  'NetworkController:findNetworkClientIdByChainId': 'arbitrum',
  'NetworkController:getNetworkClientById': { provider },
};

/**
 * Requests get no `note` unless a case gives one, and without it a matching ledger entry completes
 * them with no look at the chain.
 */
function open(requests: Partial<PerpsWithdrawalRequest>[]) {
  const state = getDefaultPerpsControllerState();
  state.withdrawalRequests = requests.map((request, index) => ({
    id: `w${index}`,
    timestamp: TEST_TIME,
    amount: '30',
    asset: 'USDC',
    accountAddress: address,
    status: 'pending',
    success: false,
    ...request,
  }));
  const host = {
    state,
    update: (change: (draft: typeof state) => void) => change(state),
    flush: async () => {},
    clientConfig: { hyperliquid: { bridges: { mainnet: { chainId: 'eip155:42161', tokenAddress: '0x1' } } } },
    messenger: { call: (action: string) => answers[action] },
    infrastructure: { debugLogger: { log: () => {} }, metrics: { trackPerpsEvent: () => {} } },
  };
  return { state, withdrawals: new Withdrawals(host as unknown as PerpsHost, () => {}) };
}

/**
 * The signing time doubles as id and hash, so entries with different times never share a hash.
 */
const entry = (signedAt: number, amount = '30') =>
  ({
    type: 'withdrawal',
    txHash: `0x${signedAt}`,
    withdrawalId: String(signedAt),
    timestamp: signedAt,
    amount,
  }) as PerpsUserHistoryItem;

it('finds a withdrawal that was signed long after it was asked for', async () => {
  const { state, withdrawals } = open([{}]);
  await clock.advance(10 * MINUTE);
  // The first entry was signed 1 ms before the request and is passed over. The second matches
  // although ten minutes exceed the two-minute loss limit, because entries are looked up first.
  withdrawals.readHistory(address, [entry(TEST_TIME - 1), entry(TEST_TIME + 5 * MINUTE)]);
  expect(state).toMatchObject({
    withdrawalRequests: [],
    lastCompletedWithdrawalTxHashes: [`0x${TEST_TIME + 5 * MINUTE}`],
  });
});

it('finds a withdrawal whose answer was lost, on a phone whose clock is twenty minutes fast', async () => {
  await setClockAhead(20 * MINUTE);
  const asked = { assetId: 'eip155:42161/erc20:0x1', amount: '30' } as const;
  const { state: stored, withdrawals } = open([]);
  await withdrawals.open(asked);
  // The app was closed before the answer.
  const { state, withdrawals: restarted } = open(stored.withdrawalRequests.map(({ note, ...request }) => request));
  await clock.advance(3 * MINUTE);
  // Dated by the correct time. It matches because the comparison uses `openedAt`, not `timestamp`,
  // which follows the fast clock.
  restarted.readHistory(address, [entry(TEST_TIME - 20 * MINUTE + 1_000)]);
  expect(state).toMatchObject({ withdrawalRequests: [], lastWithdrawResult: null });
  expect(state.lastCompletedWithdrawalTxHashes).toHaveLength(1);
});

it('completes a withdrawal when the money is on chain, not when it has left the exchange', async () => {
  const { state, withdrawals } = open([{ note: { balance: '0', block: '0x1' } }]);
  const look = async () => {
    withdrawals.readHistory(address, [entry(TEST_TIME)]);
    await clock.advance(MINUTE);
    return state.withdrawalRequests.length;
  };
  expect(await look()).toBe(1);
  received = [30_000_000n];
  expect(await look()).toBe(0);
  expect(state.lastCompletedWithdrawalTxHashes).toEqual([`0x${TEST_TIME}`]);
});

it('fails a withdrawal that never reached the exchange', async () => {
  const { state, withdrawals } = open([{}]);
  withdrawals.readHistory(address, []);
  expect(state).toMatchObject({ withdrawalRequests: [{ id: 'w0' }], lastWithdrawResult: null });
  // 180 seconds exceed the 120 after which an unlisted request counts as lost.
  await clock.advance(3 * MINUTE);
  withdrawals.readHistory(address, []);
  expect(state).toMatchObject({ withdrawalRequests: [], lastWithdrawResult: { error: 'WITHDRAW_LOST' } });
});

it('waits for a lost withdrawal no longer after the clock was set back', async () => {
  const { state, withdrawals } = open([{ timestamp: TEST_TIME + 60 * MINUTE }]);
  // The first read moves the timestamp from an hour ahead to now. Three minutes later the request
  // is past the limit; otherwise it would have stayed for over an hour.
  withdrawals.readHistory(address, []);
  expect(state.withdrawalRequests).toHaveLength(1);
  await clock.advance(3 * MINUTE);
  withdrawals.readHistory(address, []);
  expect(state).toMatchObject({ withdrawalRequests: [], lastWithdrawResult: { error: 'WITHDRAW_LOST' } });
});

it("does not give a withdrawal's ledger entry to another one, even before its answer", async () => {
  const { state, withdrawals } = open([{}]);
  const id = await withdrawals.open({ assetId: 'eip155:42161/erc20:0x1', amount: '31' });
  const own = entry(TEST_TIME + 1);
  // The amount fits `w0`, but requests without a ledger id wait while any answer is outstanding.
  withdrawals.readHistory(address, [own]);
  expect(state.withdrawalRequests).toHaveLength(2);
  withdrawals.settle(id, { success: true, withdrawalId: String(TEST_TIME + 1) });
  received = [30_000_000n];
  // The request that now has the id is handled first and claims the entry's hash, so `w0` cannot
  // take it.
  withdrawals.readHistory(address, [own]);
  await clock.advance(0);
  expect(state.withdrawalRequests).toMatchObject([{ id: 'w0' }]);
});

it('completes each of several withdrawals by its own transfer', async () => {
  const note = { balance: '0', block: '0x1' } as const;
  const { state, withdrawals } = open([
    { note, withdrawalId: String(TEST_TIME) },
    { note, withdrawalId: String(TEST_TIME + 1), amount: '50' },
    { note, withdrawalId: String(TEST_TIME + 2), amount: '50' },
  ]);
  const look = async () => {
    withdrawals.readHistory(address, [entry(TEST_TIME), entry(TEST_TIME + 1, '50'), entry(TEST_TIME + 2, '50')]);
    await clock.advance(0);
    return state.withdrawalRequests.map(({ amount }) => amount);
  };
  received = [50_000_000n];
  expect(await look()).toEqual(['30', '50']);
  // The same transfer is still listed, but the first 50 marked it as another's on the remaining
  // requests, so it completes nothing more.
  expect(await look()).toEqual(['30', '50']);
  received.push(30_000_000n);
  expect(await look()).toEqual(['50']);
  received.push(50_000_000n);
  expect(await look()).toEqual([]);
});
