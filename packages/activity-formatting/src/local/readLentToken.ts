import { type Hex, isSameHex, MAX_UINT256 } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { tokenTransferLogTopicHash } from '../constants';
import { readWholeNumber } from '../values';

/** Matches the supply and withdraw calls of a lending pool, which start with token and amount. */
const LENDING_CALL = /^0x(?:617ba037|69328dec)0{24}([\da-f]{40})([\da-f]{64})/i;

/**
 * Reads token and amount of a lending deposit or withdrawal. If everything is withdrawn, only the receipt has the
 * amount.
 */
export function readLentToken({ txParams, txReceipt }: TransactionMeta): { address: Hex; amount?: string } | undefined {
  const [, token, units] = LENDING_CALL.exec(txParams.data ?? '') ?? [];
  if (!token) return undefined;
  const address: Hex = `0x${token.toLowerCase()}`;
  const amount = readWholeNumber(`0x${units}`);
  if (amount !== MAX_UINT256) return { address, amount: amount?.toString() };
  const arrival = txReceipt?.logs?.find(
    ({ address: contract, topics: [event, , to] }) =>
      isSameHex(contract, address) &&
      isSameHex(event, tokenTransferLogTopicHash) &&
      isSameHex(`0x${to?.slice(-40)}`, txParams.from),
  );
  return { address, amount: readWholeNumber(arrival?.data)?.toString() };
}
