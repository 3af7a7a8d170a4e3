import type { Hex } from '@nembra/primitives';
import { sampleAccount, setClockAhead } from '@nembra/test-kit';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import type { PerpsUserHistoryItem } from '../types/records';
import { Deposits } from './Deposits';
import type { PerpsHost } from './host';
import { getDefaultPerpsControllerState } from './state';
import { encodeUsdcTransfer } from './usdcTransfer';

const DAY = 86_400_000;
const { address } = sampleAccount;

/** Starts a deposit whose transaction has the id "payment". */
async function startDeposit() {
  const bridge = { chainId: 'eip155:42161', contractAddress: address, tokenAddress: '0x1' };
  const answers: Record<string, unknown> = {
    'AccountTreeController:getAccountsFromSelectedAccountGroup': [sampleAccount],
    'TransactionController:addTransaction': { transactionMeta: { id: 'payment' }, result: Promise.resolve('0xabc') },
    'TransactionController:getState': { transactions: [] },
    'KeyringController:getState': { isUnlocked: true },
  };
  const state = getDefaultPerpsControllerState();
  const host = {
    state,
    update: (change: (draft: typeof state) => void) => change(state),
    flush: async () => {},
    clientConfig: { hyperliquid: { bridges: { mainnet: bridge } } },
    messenger: { call: (action: string) => answers[action] },
    infrastructure: { debugLogger: { log: () => {} }, metrics: { trackPerpsEvent: () => {} } },
  };
  const deposits = new Deposits(host as unknown as PerpsHost, {
    getProvider: () => ({ getUserHistory: async () => [] }) as never,
    isReinitializing: () => false,
    placeOrder: () => expect.fail(),
    onSent: () => {},
  });
  await deposits.start({ amount: '10' });
  return { deposits, state };
}

it('completes a deposit by its ledger entry, on a phone that is two days fast', async () => {
  await setClockAhead(2 * DAY);
  const { deposits, state } = await startDeposit();
  Object.assign(state.depositRequests[0]!, { status: 'bridging' });
  const entry = { type: 'deposit', id: 'entry', amount: '10', timestamp: Date.now() - 2 * DAY + 60_000 };
  deposits.readHistory(address, [entry as PerpsUserHistoryItem]);
  expect(state.depositRequests).toMatchObject([{ status: 'completed' }]);
});

it('keeps the error of a payment that did not arrive, because it tells where the money is', async () => {
  const { deposits, state } = await startDeposit();
  const error = { name: 'PayError', code: 'failed', message: 'Relay request failed' };
  deposits.followTransaction({ id: 'payment', status: 'failed', txParams: {}, error } as TransactionMeta, []);
  expect(state.lastDepositResult).toMatchObject({ success: false, transactionError: error });
});

it('has the amount that the user has approved, from then on', async () => {
  const { deposits, state } = await startDeposit();
  const data = encodeUsdcTransfer({ recipient: address as Hex, amount: '100' });
  deposits.followTransaction({ id: 'payment', status: 'approved', txParams: { data } } as TransactionMeta, []);
  expect(state.depositRequests).toMatchObject([{ status: 'pending', amount: '100' }]);
});
