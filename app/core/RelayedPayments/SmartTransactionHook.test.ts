import { KeyringType } from '@nembra/keyring-controller';
import type { Hex } from '@nembra/primitives';
import type { SmartTransactionFee } from '@nembra/smart-transactions-controller';
import type { TransactionParams } from '@nembra/transaction-controller';
import { parseTransaction } from 'viem';
import { privateKeyToAccount } from 'viem/accounts';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { SmartTransactionHook, type SmartTransactionHookRequest } from './SmartTransactionHook';

const account = privateKeyToAccount(`0x${'01'.repeat(32)}`);
const approvedWei = 50n;
const approvedTipWei = 2n;

const hold = (keyrings: object[] = []) =>
  EngineHolder.hold({ context: { KeyringController: { state: { keyrings } } } } as unknown as RunningEngine);

beforeEach(() => hold());
afterEach(() => EngineHolder.hold(undefined));

const sign = ({ to, value = '0x0', data, gas = '0x0', nonce, ...fees }: TransactionParams): Promise<Hex> =>
  account.signTransaction({
    type: 'eip1559',
    chainId: 1,
    to,
    value: BigInt(value),
    data,
    gas: BigInt(gas),
    nonce: Number(nonce),
    maxFeePerGas: BigInt(fees.maxFeePerGas ?? 0),
    maxPriorityFeePerGas: BigInt(fees.maxPriorityFeePerGas ?? 0),
  });

/** Publishes a payment through a relay that asks for these fees, and returns what was signed for it. */
async function publish(fees: SmartTransactionFee[]) {
  const given: { payments: Hex[]; cancellation?: Hex } = { payments: [] };
  const txParams: TransactionParams = {
    from: account.address,
    to: `0x${'77'.repeat(20)}`,
    value: '0x1',
    data: '0x',
    gas: '0x5208',
    nonce: '0x0',
    maxFeePerGas: `0x${approvedWei.toString(16)}`,
    maxPriorityFeePerGas: `0x${approvedTipWei.toString(16)}`,
  };
  const transactionMeta = { id: 'a', chainId: '0x1', networkClientId: 'mainnet', status: 'signed', txParams };
  const provider = { request: async () => ({ blockNumber: '0x1' }) };
  const answers: Record<string, unknown> = {
    'NetworkController:getNetworkClientById': { provider },
    'SmartTransactionsController:getState': { smartTransactionsState: { smartTransactions: {} } },
    'TransactionController:getTransactions': [transactionMeta],
  };
  const smartTransactionsController: SmartTransactionHookRequest['smartTransactionsController'] = {
    getFees: async () => ({ tradeTxFees: { fees } }),
    setStatusRefreshInterval: () => {},
    submitSignedTransactions: async ({ signedTransactions, signedCanceledTransaction }) => {
      given.payments = signedTransactions.flat();
      given.cancellation = signedCanceledTransaction;
      return { uuid: 'one' };
    },
  };
  const request = {
    controllerMessenger: { call: (action: string) => answers[action] },
    featureFlags: {},
    shouldUseSmartTransaction: true,
    signal: new AbortController().signal,
    smartTransactionsController,
    transactionController: {
      approveTransactionsWithSameNonce: (list: TransactionParams[]) => Promise.all(list.map(sign)),
    },
    transactionMeta,
  } as unknown as SmartTransactionHookRequest;
  await new SmartTransactionHook(request).submit();
  const read = (raw: Hex) => {
    const { maxFeePerGas, maxPriorityFeePerGas = 0n } = parseTransaction(raw);
    return [maxFeePerGas, maxPriorityFeePerGas];
  };
  return { payments: given.payments.map(read), cancellation: given.cancellation && read(given.cancellation) };
}

it('makes a payment though the relay asks for a tip above its own highest fee', async () => {
  const { payments } = await publish([
    { maxFeePerGas: '30', maxPriorityFeePerGas: '3' },
    { maxFeePerGas: '40', maxPriorityFeePerGas: '41' },
  ]);
  expect(payments).toEqual([[30n, 3n]]);
});

it.each([
  { of: 'nothing', fee: '0', tip: '0', stopsFor: [approvedWei, approvedTipWei] },
  { of: 'a higher tip', fee: '40', tip: '5', stopsFor: [approvedWei, 5n] },
])('can stop a payment for which the relay asks $of', async ({ fee, tip, stopsFor }) => {
  const { cancellation } = await publish([{ maxFeePerGas: fee, maxPriorityFeePerGas: tip }]);
  expect(cancellation).toEqual(stopsFor);
});

it('asks a Moxel for no further signatures of a payment that it has signed', async () => {
  hold([{ type: KeyringType.Moxel, accounts: [account.address] }]);
  expect(await publish([{ maxFeePerGas: '30', maxPriorityFeePerGas: '3' }])).toEqual({ payments: [] });
});
