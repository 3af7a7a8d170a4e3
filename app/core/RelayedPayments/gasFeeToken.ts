import { isNativeAddress, isSameHex } from '@nembra/primitives';
import {
  type GasFeeToken,
  type NestedTransaction,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';
import { generateTransferData } from '~/util/transactions';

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

/** The transaction that pays the fee, whatever it is paid with. */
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

/** Only for a coin that the relay itself has offered to take: elsewhere the recipient is a placeholder. */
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
