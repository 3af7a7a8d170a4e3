import { isNativeAddress, isSameHex } from '@nembra/primitives';
import type { GasFeeToken, TransactionMeta } from '@nembra/transaction-controller';

type Choice = Pick<TransactionMeta, 'selectedGasFeeToken' | 'gasFeeTokens'>;

/** Whether a token is to pay the fee, and not the network's coin. */
export function paysWithToken({ selectedGasFeeToken }: Pick<Choice, 'selectedGasFeeToken'>): boolean {
  return Boolean(selectedGasFeeToken) && !isNativeAddress(selectedGasFeeToken);
}

/** The chosen token with the price that the user approved. */
export function getSelectedGasFeeToken(transaction: Choice): GasFeeToken | undefined {
  if (!paysWithToken(transaction)) return undefined;
  const token = transaction.gasFeeTokens?.find(({ tokenAddress }) =>
    isSameHex(tokenAddress, transaction.selectedGasFeeToken),
  );
  if (!token) throw new Error('Selected gas fee token not found');
  return token;
}
