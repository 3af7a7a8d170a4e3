import { sampleAccount, stopClock, TEST_TIME } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import type { PerpsUserHistoryItem } from '../types/records';
import type { PerpsHost } from './host';
import { getDefaultPerpsControllerState, type PerpsWithdrawalRequest } from './state';
import { Withdrawals } from './Withdrawals';

const MINUTE = 60_000;
const clock = stopClock();
const { address } = sampleAccount;

/** What the account holds on the chain to which the exchange pays. */
let balance = 0n;
const provider = {
  request: async ({ method }: { method: string }) =>
    method === 'eth_getLogs' ? [] : `0x${balance.toString(16).padStart(64, '0')}`,
};
const answers: Record<string, unknown> = {
  'AccountTreeController:getAccountsFromSelectedAccountGroup': [sampleAccount],
  'NetworkController:findNetworkClientIdByChainId': 'arbitrum',
  'NetworkController:getNetworkClientById': { provider },
};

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
  withdrawals.readHistory(address, [entry(TEST_TIME - 1), entry(TEST_TIME + 5 * MINUTE)]);
  expect(state).toMatchObject({
    withdrawalRequests: [],
    lastCompletedWithdrawalTxHashes: [`0x${TEST_TIME + 5 * MINUTE}`],
  });
});

it('ends a withdrawal when the money is on the chain, and not when it has left the exchange', async () => {
  const { state, withdrawals } = open([{ note: { balance: '0', block: '0x1' } }]);
  const look = async () => {
    withdrawals.readHistory(address, [entry(TEST_TIME)]);
    await clock.advance(MINUTE);
    return state.withdrawalRequests.length;
  };
  expect(await look()).toBe(1);
  balance = 30_000_000n;
  expect(await look()).toBe(0);
  expect(state.lastCompletedWithdrawalTxHashes).toEqual([`0x${TEST_TIME}`]);
});

it('gives up one that never left, and says so', async () => {
  const { state, withdrawals } = open([{}]);
  withdrawals.readHistory(address, []);
  expect(state).toMatchObject({ withdrawalRequests: [{ id: 'w0' }], lastWithdrawResult: null });
  await clock.advance(3 * MINUTE);
  withdrawals.readHistory(address, []);
  expect(state).toMatchObject({ withdrawalRequests: [], lastWithdrawResult: { error: 'WITHDRAW_LOST' } });
});

it('leaves to a withdrawal what is its own, also while its answer is on the way', async () => {
  const { state, withdrawals } = open([{}]);
  const id = await withdrawals.open({ assetId: 'eip155:42161/erc20:0x1', amount: '31' });
  const own = entry(TEST_TIME + 1);
  withdrawals.readHistory(address, [own]);
  expect(state.withdrawalRequests).toHaveLength(2);
  withdrawals.settle(id, { success: true, withdrawalId: String(TEST_TIME + 1) });
  balance += 31_000_000n;
  withdrawals.readHistory(address, [own]);
  await clock.advance(0);
  expect(state.withdrawalRequests).toMatchObject([{ id: 'w0' }]);
});
