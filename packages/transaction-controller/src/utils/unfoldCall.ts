import { type Hex, rpcErrors } from '@nembra/primitives';
import { readByteList } from './abiData';

/** The ways to tell a contract many things at once, by their first four bytes, and which argument is the list. */
const LIST_INDEX: Readonly<Record<string, number>> = {
  // multicall(bytes[])
  '0xac9650d8': 0,
  // multicall(uint256,bytes[])
  '0x5ae401dc': 1,
  // multicall(bytes32,bytes[])
  '0x1f0464d1': 1,
};
const SELECTOR_LENGTH = 10;
const MOST_LEVELS = 4;

/**
 * What a contract is told with `multicall`, as calls of their own: it does each as if the sender had asked for it alone.
 * Gives any other call back as it is. Fails with an error that a dapp may read when the list cannot be read.
 */
export function unfoldCall<Call extends { to?: Hex; data?: Hex }>(call: Call, level = 0): Call[] {
  const data: Hex = call.data ?? '0x';
  const listIndex = LIST_INDEX[data.slice(0, SELECTOR_LENGTH).toLowerCase()];
  if (!call.to || listIndex === undefined) return [call];
  const parts = level < MOST_LEVELS ? readByteList(data.slice(SELECTOR_LENGTH), listIndex) : undefined;
  if (!parts) throw rpcErrors.invalidParams('The calls within "multicall" cannot be read');
  return parts.flatMap((part) => unfoldCall({ ...call, data: part }, level + 1));
}
