import { isNativeAddress, isSameHex } from '@nembra/primitives';
import {
  type GasFeeToken,
  type NestedTransaction,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';
import { generateTransferData } from '~/util/transactions';

type Choice = Pick<TransactionMeta, 'selectedGasFeeToken' | 'gasFeeTokens'>;

/** Whether the fee is paid in a token instead of the network's coin. */
export function paysWithToken({ selectedGasFeeToken }: Pick<Choice, 'selectedGasFeeToken'>): boolean {
  return Boolean(selectedGasFeeToken) && !isNativeAddress(selectedGasFeeToken);
}

/** Returns the chosen token with the price that the user approved. */
export function getSelectedGasFeeToken(transaction: Choice): GasFeeToken | undefined {
  if (!paysWithToken(transaction)) return undefined;
  const token = transaction.gasFeeTokens?.find(({ tokenAddress }) =>
    isSameHex(tokenAddress, transaction.selectedGasFeeToken),
  );
  if (!token) throw new Error('Selected gas fee token not found');
  return token;
}

/** Returns the transaction that pays the fee, in a token or in the coin. */
export function getTransferTransaction(gasFeeToken: GasFeeToken): NestedTransaction {
  return isNativeAddress(gasFeeToken.tokenAddress)
    ? getNativeTransferTransaction(gasFeeToken)
    : getTokenTransferTransaction(gasFeeToken);
}

export function getTokenTransferTransaction(gasFeeToken: GasFeeToken): NestedTransaction {
  const { amount, recipient, tokenAddress } = gasFeeToken;
  const data = generateTransferData('transfer', { toAddress: recipient, amount });
  return { ...getTransferFees(gasFeeToken), to: tokenAddress, data };
}

/** Use this only for a coin that the relay itself has offered to accept: elsewhere the recipient is a placeholder. */
export function getNativeTransferTransaction(gasFeeToken: GasFeeToken): NestedTransaction {
  const { amount, recipient } = gasFeeToken;
  return { ...getTransferFees(gasFeeToken), to: recipient, value: amount };
}

const getTransferFees = ({ gasTransfer, maxFeePerGas, maxPriorityFeePerGas }: GasFeeToken) => ({
  type: TransactionType.gasPayment,
  gas: gasTransfer,
  maxFeePerGas,
  maxPriorityFeePerGas,
});
