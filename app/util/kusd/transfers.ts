import type { TransactionMeta } from '@nembra/transaction-controller';
import { KUSD_TOKEN } from '~/constants/kusd';
import { isKusdToken } from '~/util/assets';
import { decodeTransferData, TRANSFER_FUNCTION_SIGNATURE } from '~/util/transactions';

/** The product's name for its own dollar goes before what a contract calls itself. */
export const getTokenDisplaySymbol = (address: string | undefined, symbol: string | undefined): string | undefined =>
  isKusdToken(address) ? KUSD_TOKEN.symbol : symbol;

/** The kUSD that a transaction pays, also where that is one call of several. */
export function resolveKusdTransferMeta({ nestedTransactions = [], txParams }: TransactionMeta) {
  for (const { to, data = '' } of [txParams, ...nestedTransactions]) {
    const isTransfer = data.toLowerCase().startsWith(TRANSFER_FUNCTION_SIGNATURE);
    const amount = isTransfer && isKusdToken(to) ? decodeTransferData('transfer', data)?.[1] : undefined;
    if (to && amount) return { ...KUSD_TOKEN, amount, contractAddress: to };
  }
  return undefined;
}
