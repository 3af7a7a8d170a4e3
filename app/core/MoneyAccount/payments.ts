import { type Hex, isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type { AmountData, PaymentOverrideData, PaymentOverrideRequest } from '@nembra/transaction-pay-controller';
import { decodeFunctionData } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';
import { type DelegationTransactionMessenger, getDelegationTransaction } from '~/core/RelayedPayments';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectMoneyAccountVaultConfig, selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { isTransactionPayWithdraw, resolveTransactionType } from '~/util/pay';
import {
  getMoneyAccountDepositTransactionsData,
  getMoneyAccountWithdrawTransactionsData,
  type MoneyCallParams,
} from './batches';
import { tellerAbi } from './vaultAbi';

const isOwn = (transaction: TransactionMeta) =>
  resolveTransactionType(transaction, [TransactionType.moneyAccountDeposit, TransactionType.moneyAccountWithdraw]) !==
  undefined;

/** Returns the amount that a deposit puts into the vault. It has to be in the money account first. */
export function readMoneyDeposit({ chainId, nestedTransactions = [] }: TransactionMeta): AmountData | undefined {
  const deposit = nestedTransactions.find(({ type }) => type === TransactionType.moneyAccountDeposit);
  if (!deposit?.data) return undefined;
  const { args, functionName } = decodeFunctionData({ abi: tellerAbi, data: deposit.data });
  if (functionName !== 'deposit') return undefined;
  const [address, amount] = args;
  return { tokens: [{ address, chainId, amountRaw: `${amount}` }] };
}

/**
 * Returns the money account's calls for a payment from or to it. The party that brings or takes the money runs them,
 * and can do so only once.
 */
export async function getMoneyAccountCalls(
  { amount, transaction, transactionData }: PaymentOverrideRequest,
  messenger: DelegationTransactionMessenger,
): Promise<PaymentOverrideData> {
  const state = ReduxService.store.getState();
  const account = selectPrimaryMoneyAccount(state)?.address;
  const chainId = selectMoneyAccountVaultConfig(state)?.chainId;
  if (!account || !chainId) throw new Error('There is no money account to be had');
  const arrives = isTransactionPayWithdraw(transaction) || isOwn(transaction);
  const payer = transactionData.accountOverride ?? transaction.txParams.from;
  const calls = arrives
    ? await getMoneyAccountDepositTransactionsData(chainId, amount)
    : await getMoneyAccountWithdrawTransactionsData(chainId, amount, payer);
  if (calls.length === 0) throw new Error('The savings vault cannot be reached');
  if (readMoneyDeposit(transaction)) noteDeposit(transaction.id, calls);
  // Nodes and services see these calls while the user still chooses, and could use them to take money out of the
  // vault. So only the payer can redeem them.
  const redeemer = arrives ? undefined : payer;
  const delegated = await delegateMoneyCalls({ account, calls, chainId, redeemer, transaction }, messenger);
  const { authorizationList, data, to, value } = delegated;
  return { calls: [{ to, data, value }], recipient: account, ...(authorizationList && { authorizationList }) };
}

/** What arrives of a whole balance or a purchase is not exactly the typed amount, which the history would name. */
function noteDeposit(transactionId: string, calls: readonly MoneyCallParams[]): void {
  const { TransactionController } = EngineHolder.context;
  const record = TransactionController.state.transactions.find(({ id }) => id === transactionId);
  if (!record) return;
  const nestedTransactions = record.nestedTransactions?.map((call, index) => ({ ...call, ...calls[index] }));
  TransactionController.updateTransaction({ ...record, nestedTransactions }, 'Note the amount that has arrived');
}

type MoneyCalls = {
  account: Hex;
  calls: MoneyCallParams[];
  chainId: Hex;
  /** The only account that can run the calls. */
  redeemer: Hex | undefined;
  transaction: TransactionMeta;
};

function delegateMoneyCalls(
  { account, calls, chainId, redeemer, transaction }: MoneyCalls,
  messenger: DelegationTransactionMessenger,
) {
  const networkClientId = EngineHolder.context.NetworkController.findNetworkClientIdByChainId(chainId);
  const ofAccount: TransactionMeta = {
    ...transaction,
    chainId,
    networkClientId,
    nestedTransactions: calls,
    txParams: { from: account },
  };
  return getDelegationTransaction(messenger, ofAccount, false, { redeemer });
}

/**
 * The money account holds no coins and appears in no list, so the selected account pays for its deposits and receives
 * its withdrawals.
 */
export function handleUnapprovedTransactionAddedForMoneyAccount(transaction: TransactionMeta): void {
  if (!isOwn(transaction)) return;
  const state = ReduxService.store.getState();
  const selected = selectSelectedAccountGroupEvmInternalAccount(state)?.address as Hex | undefined;
  const { from } = transaction.txParams;
  if (!selected || !isSameHex(from, selectPrimaryMoneyAccount(state)?.address)) return;
  EngineHolder.context.TransactionPayController.updateTransactionConfig({
    transactionId: transaction.id,
    accountOverride: selected,
  });
}
