/*
 * Returns the first transaction that is a kUSD conversion on the wanted chain, from the wanted
 * account and, if requested, with the wanted payment token. The status is not checked, so callers
 * must pass a list that holds pending transactions and nothing else.
 */
import { isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';

type Wanted = {
  pendingTransactionMetas: readonly TransactionMeta[];
  selectedAddress: string;
  preferredPaymentTokenChainId: string;
  /**
   * When this is left out, a conversion matches whatever its payment token is, even if it has
   * none.
   */
  preferredPaymentTokenAddress?: string;
};

/** A conversion is on the chain of the token that pays for it. */
export const findExistingPendingKusdConversion = ({
  pendingTransactionMetas,
  selectedAddress,
  preferredPaymentTokenChainId,
  preferredPaymentTokenAddress,
}: Wanted): TransactionMeta | undefined =>
  pendingTransactionMetas.find(
    ({ chainId, nembraPay, txParams, type }) =>
      type === TransactionType.kusdConversion &&
      isSameHex(chainId, preferredPaymentTokenChainId) &&
      (!preferredPaymentTokenAddress || isSameHex(nembraPay?.tokenAddress, preferredPaymentTokenAddress)) &&
      isSameHex(txParams.from, selectedAddress),
  );
