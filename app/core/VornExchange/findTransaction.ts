/*
 * Looks up the payment of a purchase among the wallet's transactions. A noted id settles it.
 * Without one, the expected transfer is rebuilt from the purchase and compared with the records
 * made while the purchase was open.
 */
import { isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type { VornPublicConfig, VornWalletPurchase } from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import { buildVornTokenTransferTransaction } from '~/util/vorn/transactions';

/**
 * Returns the wallet's own record of the purchase's payment: the stored one, or the newest transfer that can only be
 * it.
 */
export function findTransaction(
  purchase: VornWalletPurchase,
  submission: { transactionId?: string } | undefined,
  { usdtToken, chainHex }: VornPublicConfig,
  wallet: string,
): TransactionMeta | undefined {
  const transactions = EngineHolder.context.TransactionController.state.transactions ?? [];
  const noted = transactions.find(({ id }) => id === submission?.transactionId);
  if (noted) return noted;

  const { settlementAddress, paymentAmount } = purchase;
  const amount = BigInt(paymentAmount);
  const expected = buildVornTokenTransferTransaction(usdtToken, wallet, settlementAddress, amount, chainHex);
  // A date that cannot be parsed gives NaN, which fails both time comparisons, so nothing is
  // found.
  const [from, until] = [Date.parse(purchase.createdAt), Date.parse(purchase.expiresAt)];
  // The recipient of the tokens and the raw amount are in the call data, so a transfer of another
  // amount does not match.
  return transactions.findLast(
    ({ time, txParams, chainId, type }) =>
      time >= from &&
      time <= until &&
      type !== TransactionType.incoming &&
      isSameHex(txParams.from, wallet) &&
      isSameHex(txParams.chainId ?? chainId, chainHex) &&
      isSameHex(txParams.to, expected.to) &&
      txParams.data === expected.data,
  );
}
