/*
 * Runs the submitting and finishing of spending approvals against a fake engine, with storage,
 * network lookup and sending replaced. Two variables carry the state: `pending` stands for the
 * waiting approval that the card controller holds, and `transactions` for what was sent, found
 * again by `actionId`. Each test makes a step fail or stop, then checks which approval is still
 * waiting and what reached the issuer. The amounts are decoded from real approve calldata, so
 * encoding and decoding are covered too.
 */
import type { CardFundingToken, PendingFunding } from '@nembra/card-controller';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi, type Hex } from 'viem';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { flushPersistence } from '~/store/persistence';
import { addTransaction } from '~/util/transaction-controller';
import { finishSpendingDelegation, submitSpendingDelegation } from './index';

vi.mock('~/core/Networks', () => ({ ensureNetworkExists: async () => 'tivra' }));
vi.mock('~/store/persistence', () => ({ flushPersistence: vi.fn() }));
vi.mock('~/util/transaction-controller', () => ({ addTransaction: vi.fn() }));

const owner: Hex = `0x${'a'.repeat(40)}`;
const address = `0x${'b'.repeat(40)}`;
/**
 * The 6 decimals must equal the answer of `getERC20TokenDecimals` below, or the approval is
 * refused before anything is sent.
 */
const token = {
  address,
  stagingTokenAddress: address,
  delegationContract: `0x${'c'.repeat(40)}`,
  decimals: 6,
  caipChainId: 'eip155:59144',
} as unknown as CardFundingToken;
/**
 * Owner, network and currency match what `submit` sends by default, so a confirmed USDC approval
 * replaces this one instead of leaving it waiting.
 */
const earlier = { actionId: 'earlier', owner, network: 'tivra', currency: 'USDC' } as PendingFunding;

let pending: PendingFunding | undefined;
const approveFunding = vi.fn();
const fetchCardHomeData = vi.fn();
const noteAllowance = vi.fn();
const transactions: Partial<TransactionMeta>[] = [];

beforeEach(() => {
  pending = earlier;
  const CardController = {
    // A getter, because the code reads the waiting approval again after each step and the tests
    // reassign `pending` themselves.
    get pendingFunding() {
      return pending;
    },
    setPendingFunding(next: PendingFunding | undefined) {
      pending = next;
    },
    fetchDelegationChallenge: async () => ({ delegationToken: 'token', nonce: 'nonce' }),
    generateCardDelegationSignatureMessage: () => 'message',
    approveFunding,
    noteAllowance,
    invalidateFetch: () => undefined,
    fetchCardHomeData,
  };
  const context = {
    CardController,
    AssetsContractController: { getERC20TokenDecimals: async () => 6 },
    KeyringController: { signPersonalMessage: async () => '0x' },
    RemoteFeatureFlagController: { state: { remoteFeatureFlags: {} } },
    TransactionController: { state: { transactions } },
  };
  const controllerMessenger = { subscribe: () => undefined, unsubscribe: () => undefined };
  EngineHolder.hold({ context, controllerMessenger } as unknown as RunningEngine);
  // The transaction has to be in the list before this resolves, since the report looks it up by
  // `actionId` straight afterwards.
  vi.mocked(addTransaction).mockImplementation(async (txParams, { actionId }) => {
    const transactionMeta = { id: 'sent', actionId, txParams, hash: '0x1', status: TransactionStatus.confirmed };
    transactions.push(transactionMeta as TransactionMeta);
    return { transactionMeta: transactionMeta as TransactionMeta, result: Promise.resolve('0x1') };
  });
});
afterEach(() => {
  EngineHolder.hold(undefined);
  vi.resetAllMocks();
  // Emptied in place, because the array is a constant that every test's engine refers to.
  transactions.length = 0;
});

const submit = (currency = 'USDC') =>
  submitSpendingDelegation({ token, owner, amount: '5', currency, network: 'tivra' });

it('asks for no approval that the disk cannot hold, and still knows the earlier one', async () => {
  vi.mocked(flushPersistence).mockRejectedValue(new Error('The disk is full'));
  await expect(submit()).rejects.toThrow('The disk is full');
  expect(addTransaction).not.toHaveBeenCalled();
  // The failed write had already put the new approval in memory, so this shows that it was rolled
  // back, although the second write fails as well.
  expect(pending).toBe(earlier);
});

it('reports a limit as saved that the issuer has accepted, also on a full disk', async () => {
  // The first write comes before the user is asked and must succeed; the one after the issuer's
  // acceptance fails and is only logged.
  vi.mocked(flushPersistence).mockResolvedValueOnce(undefined).mockRejectedValue(new Error('The disk is full'));
  await expect(submit()).resolves.toBe('0x1');
  expect(pending).toBeUndefined();
});

it('shows what an approval allows and reads the card again when the issuer has not confirmed it', async () => {
  approveFunding.mockRejectedValue(new Error('The answer was lost'));
  await expect(submit()).rejects.toThrow('lost');
  expect(noteAllowance).toHaveBeenCalledWith(expect.objectContaining({ walletAddress: owner, symbol: 'USDC' }), '5');
  expect(fetchCardHomeData).toHaveBeenCalledWith({ force: true });
});

// Finishing starts with the newest approval. Without a transaction it gives way to the earlier
// one, so only 3 is reported. Once confirmed for USDC, 5 replaces the earlier 3 on chain, so 3 is
// dropped. For USDT both hold, so 5 is reported and then 3.
it.each([
  { second: 'was never answered', reported: ['3'] },
  { second: 'was sent for the same token', status: TransactionStatus.confirmed, reported: ['5'] },
  {
    second: 'was sent for another token',
    status: TransactionStatus.confirmed,
    currency: 'USDT',
    reported: ['5', '3'],
  },
])('still knows an unreported approval after the app was killed during a second one that $second', async (given) => {
  const { status, currency = 'USDC', reported } = given;
  const approve = (amount: bigint) => {
    const args = [token.delegationContract as Hex, amount] as const;
    return { from: owner, data: encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args }) };
  };
  const record = (actionId: string | undefined, amount: bigint) =>
    transactions.push({
      id: actionId,
      actionId,
      txParams: approve(amount),
      hash: '0x1',
      status: TransactionStatus.confirmed,
    });
  // Reporting the earlier approval needs these fields: 3,000,000 units with 6 decimals become "3",
  // and the spender must match the contract.
  pending = { ...earlier, decimals: 6, delegationContract: token.delegationContract!, caipChainId: token.caipChainId };
  record('earlier', 3_000_000n);
  let stored: PendingFunding | undefined;
  vi.mocked(addTransaction).mockImplementation(async (_, { actionId }) => {
    // Taken while the user is being asked, when the new approval is already kept with the earlier
    // one nested inside it.
    stored = pending;
    if (status) record(actionId, 5_000_000n);
    throw new Error('The app was killed');
  });
  await expect(submit(currency)).rejects.toThrow('killed');
  // The rejected call has put the earlier approval back, which a killed app could not do, so the
  // state from that moment is restored.
  pending = stored;
  await finishSpendingDelegation();
  expect(approveFunding.mock.calls.map(([{ amount }]) => amount)).toEqual(reported);
  expect(pending).toBeUndefined();
});
