import type { TransactionMeta } from '@nembra/transaction-controller';
import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { AppLogger } from '~/util/logger';
import { addTransaction, sanitizeTransactionParamsGasValues } from './index';

const TEMPO = '0x1079';
const from = '0x1111111111111111111111111111111111111111';
const to = '0x2222222222222222222222222222222222222222';

function holdEngine({
  chainId = TEMPO,
  keyringType = 'HD Key Tree',
  transactions = [],
}: {
  chainId?: string;
  keyringType?: string;
  transactions?: Partial<TransactionMeta>[];
} = {}) {
  const TransactionController = {
    state: { transactions },
    addTransaction: vi.fn(async () => 'added'),
    addTransactionBatch: vi.fn(async () => ({ batchId: '0xb' })),
    getTransactions: () => transactions,
  };
  const context = {
    KeyringController: { getKeyringForAccount: async () => ({ type: keyringType }) },
    NetworkController: { getNetworkConfigurationByNetworkClientId: () => ({ chainId }) },
    TransactionController,
  };
  EngineHolder.hold({ context } as unknown as RunningEngine);
  return TransactionController;
}

afterEach(() => {
  EngineHolder.hold(undefined);
  vi.restoreAllMocks();
});

const options = { networkClientId: 'any' };

it.each([
  { name: 'elsewhere', chainId: '0x1', transaction: { from, to }, passed: options },
  { name: 'for a new contract', transaction: { from, data: '0x60' }, passed: options },
  { name: 'from a device', keyringType: 'Ledger Hardware', transaction: { from, to }, passed: options },
  { name: 'on Tempo', transaction: { from, to }, passed: { ...options, excludeNativeTokenForFee: true } },
] as const)('adds an ordinary transaction $name', async ({ transaction, passed, ...engine }) => {
  vi.spyOn(AppLogger, 'log').mockReturnValue();
  const controller = holdEngine(engine);
  await addTransaction(transaction, options);
  expect(controller.addTransaction).toHaveBeenCalledExactlyOnceWith(transaction, passed);
});

it("publishes a transaction of Tempo's own type as a batch, and throws if its outcome is unknown", async () => {
  vi.spyOn(AppLogger, 'log').mockReturnValue();
  const transaction = { from, type: '0x76', calls: [{ to }, { to: from, value: '0x' }], feeToken: to } as const;
  const published = { id: '1', hash: '0xab' } as const;
  const controller = holdEngine({ transactions: [published] });
  const { transactionMeta, result } = await addTransaction({ ...transaction, calls: [...transaction.calls] }, options);
  expect([transactionMeta, await result]).toEqual([published, '0xab']);
  expect(controller.addTransactionBatch).toHaveBeenCalledWith(
    expect.objectContaining({
      from,
      gasFeeToken: to,
      transactions: [{ params: { to } }, { params: { to: from, value: '0x0' } }],
    }),
  );
  holdEngine({ transactions: [{ id: '1' }] });
  await expect(addTransaction({ ...transaction, calls: [] }, options)).rejects.toThrow(
    'Tempo Transaction: Unable to determine if transaction was successful.',
  );
  holdEngine({ keyringType: 'Ledger Hardware' });
  await expect(addTransaction({ ...transaction, calls: [] }, options)).rejects.toThrow(
    'Wallet not supported for Tempo Transactions.',
  );
});

it.each([
  {
    stored: { txParams: { type: '0x0' } },
    given: { gasPrice: '0x5', maxFeePerGas: '0x6', maxPriorityFeePerGas: '0x7' },
    result: { type: '0x0', gasPrice: '0x5' },
  },
  {
    stored: {
      txParams: { type: '0x2', maxFeePerGas: '0x9' },
      gasFeeEstimates: { type: 'eth_gasPrice', gasPrice: '0x8' },
    },
    given: { gasPrice: '0x5' },
    result: { type: '0x2', maxFeePerGas: '0x9', maxPriorityFeePerGas: '0x8' },
  },
])('adapts new fees to the envelope type: $result', ({ stored, given, result }) => {
  holdEngine({ transactions: [{ id: '1', ...stored } as Partial<TransactionMeta>] });
  const params = { ...given } as Parameters<typeof sanitizeTransactionParamsGasValues>[1];
  sanitizeTransactionParamsGasValues('1', params);
  expect(params).toEqual(result);
});
