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

/** A transfer that is to be made once. */
export type VornPaymentTerms = {
  token: string;
  sender: string;
  recipient: string;
  amountRaw: bigint;
  chainId: Hex;
};

/** What it pays: a leg of an order, or a redemption. `since` is when the record began. */
export type VornPaymentPurpose = { recordId: string; assetId: string; since: string };

/**
 * The wallet's own record of a payment that has not failed. It is the only trace of one that was sent right before the
 * app was killed, and without it the same payment would be asked for again.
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
  // Of a payment and its speed-up only one can arrive. The confirmed one has.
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

/** A payment whose sending was taken for failed may have reached the network all the same. */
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
