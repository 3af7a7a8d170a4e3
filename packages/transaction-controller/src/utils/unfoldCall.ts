import { type Hex, rpcErrors } from '@nembra/primitives';
import { readByteList } from './abiData';

/** The `multicall` methods by their first four bytes, with the index of the list argument. */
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
 * Splits a `multicall` into separate calls: the contract runs each as if the sender had called it alone. Any other
 * call is returned unchanged. Throws an error that a dapp may read when the list cannot be read.
 */
export function unfoldCall<Call extends { to?: Hex; data?: Hex }>(call: Call, level = 0): Call[] {
  const data: Hex = call.data ?? '0x';
  const listIndex = LIST_INDEX[data.slice(0, SELECTOR_LENGTH).toLowerCase()];
  if (!call.to || listIndex === undefined) return [call];
  const parts = level < MOST_LEVELS ? readByteList(data.slice(SELECTOR_LENGTH), listIndex) : undefined;
  if (!parts) throw rpcErrors.invalidParams('The calls within "multicall" cannot be read');
  return parts.flatMap((part) => unfoldCall({ ...call, data: part }, level + 1));
}
