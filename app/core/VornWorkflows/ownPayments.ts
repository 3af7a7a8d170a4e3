import type { Provider } from '@nembra/network-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import {
  buildVornTokenTransferTransaction,
  getVornReceiptStatus,
  getVornTransactionReceipt,
  isFailedVornTransactionStatus,
  type VornTransferInformation,
  withProviderRequestTimeout,
} from '~/util/vorn/transactions';

/** The terms of a transfer that must be made only once. */
export type VornPaymentTerms = {
  token: string;
  sender: string;
  recipient: string;
  amountRaw: bigint;
  chainId: Hex;
};

/** What the transfer pays: a leg of an order, or a redemption. `since` is when that record was created. */
export type VornPaymentPurpose = { recordId: string; assetId: string; since: string };

/**
 * Finds the wallet's own record of a payment, unless it has failed. If the app was killed right after sending, this
 * record is the only trace, and without it the user would pay again.
 */
export async function findOwnVornPayment(
  terms: VornPaymentTerms,
  purpose: VornPaymentPurpose,
  provider: Provider,
): Promise<TransactionMeta | undefined> {
  const { chainId, token, sender, recipient, amountRaw } = terms;
  const { data } = buildVornTokenTransferTransaction(token, sender, recipient, amountRaw, chainId);
  const payments = EngineHolder.context.TransactionController.state.transactions.filter(
    (transaction) =>
      isSameHex(transaction.chainId, chainId) &&
      isSameHex(transaction.txParams.from, sender) &&
      isSameHex(transaction.txParams.to, token) &&
      isSameHex(transaction.txParams.data, data) &&
      transaction.type !== TransactionType.incoming &&
      isFor(transaction, purpose),
  );
  const standing = payments.filter(({ status }) => !isFailedVornTransactionStatus(status));
  // Only one of a payment and its speed-up can arrive. If one is confirmed, it is that one.
  const found = standing.find(({ status }) => status === TransactionStatus.confirmed) ?? standing.at(-1);
  if (found) return found;
  for (const transaction of payments) if (await hasArrivedAfterAll(transaction, provider)) return transaction;
  return undefined;
}

function isFor({ transferInformation, time }: TransactionMeta, { recordId, assetId, since }: VornPaymentPurpose) {
  const payment = (transferInformation as Partial<VornTransferInformation> | undefined)?.payment;
  if (payment) return payment.recordId === recordId && payment.assetId.toUpperCase() === assetId.toUpperCase();
  return time >= Date.parse(since);
}

/** Whether a payment has reached the network although its sending seemed to fail. */
async function hasArrivedAfterAll(transaction: TransactionMeta, provider: Provider): Promise<boolean> {
  const { hash, chainId, replacedById, txReceipt } = transaction;
  if (!hash || replacedById || txReceipt) return false;
  const receipt = await getVornTransactionReceipt(provider, hash, chainId);
  if (receipt) return getVornReceiptStatus(receipt) !== 'failed';
  return isKnownToNode(provider, hash);
}

export async function isKnownToNode(provider: Provider, hash: string): Promise<boolean> {
  const request = () => provider.request({ method: 'eth_getTransactionByHash', params: [hash] });
  return Boolean(await withProviderRequestTimeout(request));
}
