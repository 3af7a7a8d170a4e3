import type { AddressBookControllerState } from '@nembra/address-book-controller';
import { type Hex, type InternalAccount, isSameAddress, safeToChecksumAddress } from '@nembra/primitives';
import { isEIP1559Transaction, type TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';

/** The kinds of rows in the list of activity. */
export const TRANSACTION_TYPES = {
  PAYMENT_CHANNEL_DEPOSIT: 'payment_channel_deposit',
  SENT: 'transaction_sent',
  SENT_COLLECTIBLE: 'transaction_sent_collectible',
  SENT_TOKEN: 'transaction_sent_token',
  RECEIVED: 'transaction_received',
  RECEIVED_COLLECTIBLE: 'transaction_received_collectible',
  RECEIVED_TOKEN: 'transaction_received_token',
  SITE_INTERACTION: 'transaction_site_interaction',
  SWAPS_TRANSACTION: 'swaps_transaction',
  BRIDGE_TRANSACTION: 'bridge_transaction',
  BATCH_SELL_TRANSACTION: 'batch_sell_transaction',
  APPROVE: 'transaction_approve',
  INCREASE_ALLOWANCE: 'transaction_increase_allowance',
} as const;

export function isLegacyTransaction({ txParams }: Pick<TransactionMeta, 'txParams'>): boolean {
  return !isEIP1559Transaction(txParams);
}

export function getTransactionById(
  transactionId: string,
  transactionController: { state: { transactions: TransactionMeta[] } },
): TransactionMeta | undefined {
  return transactionController.state.transactions.find(({ id }) => id === transactionId);
}

/** The recipient's ENS name, else its name in the address book, else the name of the user's own account. */
export function getTransactionToName({
  addressBook,
  chainId,
  toAddress,
  internalAccounts,
  ensRecipient,
}: {
  addressBook: AddressBookControllerState['addressBook'];
  chainId: Hex;
  toAddress: string;
  internalAccounts: InternalAccount[];
  ensRecipient?: string;
}): string | undefined {
  if (ensRecipient) return ensRecipient;
  const address = safeToChecksumAddress(toAddress);
  if (!address) return undefined;
  const account = internalAccounts.find((candidate) => isSameAddress(candidate.address, address));
  return addressBook[chainId]?.[address]?.name || account?.metadata.name || undefined;
}

/** Converts an amount in smallest units to whole tokens. */
export function calcTokenAmount(value: BigNumber.Value | bigint, decimals: number | string | undefined): BigNumber {
  return new BigNumber(String(value)).shiftedBy(-Number(decimals ?? 0));
}

/** Converts whole tokens to smallest units. The result may have a fraction. */
export function calcTokenValue(value: BigNumber.Value, decimals: number | string | undefined): BigNumber {
  return new BigNumber(value).shiftedBy(Number(decimals ?? 0));
}
