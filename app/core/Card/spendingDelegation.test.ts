import type { CardFundingToken, PendingFunding } from '@nembra/card-controller';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { flushPersistence } from '~/store/persistence';
import { addTransaction } from '~/util/transaction-controller';
import { submitSpendingDelegation } from './index';

vi.mock('~/core/Networks', () => ({ ensureNetworkExists: async () => 'tivra' }));
vi.mock('~/store/persistence', () => ({ flushPersistence: vi.fn() }));
vi.mock('~/util/transaction-controller', () => ({ addTransaction: vi.fn() }));

const owner = `0x${'a'.repeat(40)}`;
const address = `0x${'b'.repeat(40)}`;
const token = {
  address,
  stagingTokenAddress: address,
  delegationContract: `0x${'c'.repeat(40)}`,
  decimals: 6,
  caipChainId: 'eip155:59144',
} as unknown as CardFundingToken;
const earlier = { actionId: 'earlier', owner, network: 'tivra', currency: 'USDC' } as PendingFunding;

let pending: PendingFunding | undefined;
const transactions: Partial<TransactionMeta>[] = [];

beforeEach(() => {
  pending = earlier;
  const CardController = {
    get pendingFunding() {
      return pending;
    },
    setPendingFunding(next: PendingFunding | undefined) {
      pending = next;
    },
    fetchDelegationChallenge: async () => ({ delegationToken: 'token', nonce: 'nonce' }),
    generateCardDelegationSignatureMessage: () => 'message',
    approveFunding: async () => undefined,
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
  vi.mocked(addTransaction).mockImplementation(async (txParams, { actionId }) => {
    const transactionMeta = { id: 'sent', actionId, txParams, hash: '0x1', status: TransactionStatus.confirmed };
    transactions.push(transactionMeta as TransactionMeta);
    return { transactionMeta: transactionMeta as TransactionMeta, result: Promise.resolve('0x1') };
  });
});
afterEach(() => {
  EngineHolder.hold(undefined);
  vi.resetAllMocks();
  transactions.length = 0;
});

const submit = () => submitSpendingDelegation({ token, owner, amount: '5', currency: 'USDC', network: 'tivra' });

it('asks for no approval that the disk cannot hold, and still knows the earlier one', async () => {
  vi.mocked(flushPersistence).mockRejectedValue(new Error('The disk is full'));
  await expect(submit()).rejects.toThrow('The disk is full');
  expect(addTransaction).not.toHaveBeenCalled();
  expect(pending).toBe(earlier);
});

it('reports a limit as saved that the issuer has accepted, also on a full disk', async () => {
  vi.mocked(flushPersistence).mockResolvedValueOnce(undefined).mockRejectedValue(new Error('The disk is full'));
  await expect(submit()).resolves.toBe('0x1');
  expect(pending).toBeUndefined();
});
