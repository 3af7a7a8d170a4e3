import { type Hex, rpcErrors } from '@nembra/primitives';
import { type EncodedCall, readByteList, readCallAt, readCallList } from './abiData';

/** Reads the calls within a call from its arguments. A call without `to` goes to the contract itself. */
type Reader = (args: string) => (Partial<EncodedCall> | undefined)[] | undefined;

const readOwnCalls =
  (listIndex: number): Reader =>
  (args) =>
    readByteList(args, listIndex)?.map((data) => ({ data }));

/** The methods that run several calls, or another contract's, for the sender, by their first four bytes. */
const READERS: Readonly<Record<string, Reader>> = {
  // multicall(bytes[])
  '0xac9650d8': readOwnCalls(0),
  // multicall(uint256,bytes[])
  '0x5ae401dc': readOwnCalls(1),
  // multicall(bytes32,bytes[])
  '0x1f0464d1': readOwnCalls(1),
  // batch(bytes[],bool)
  '0xd2423b51': readOwnCalls(0),
  // Vault connectors, whose vaults obey them as if the account had called.
  // batch((address,address,uint256,bytes)[])
  '0xc16ae7a4': (args) => readCallList(args, 0),
  // call(address,address,uint256,bytes)
  '0x1f8b5215': (args) => [readCallAt(args, 0)],
};
const SELECTOR_LENGTH = 10;
const MOST_LEVELS = 4;

/**
 * Splits a `multicall` or a similar call into separate ones: each is run as if the sender had called it alone. Any
 * other call is returned unchanged. Throws an error that a dapp may read when the calls within cannot be read.
 */
export function unfoldCall<Call extends { to?: Hex; data?: Hex }>(call: Call, level = 0): Call[] {
  const data: Hex = call.data ?? '0x';
  const read = READERS[data.slice(0, SELECTOR_LENGTH).toLowerCase()];
  if (!call.to || !read) return [call];
  const parts = level < MOST_LEVELS ? read(data.slice(SELECTOR_LENGTH)) : undefined;
  return parts?.flatMap((part) => (part ? unfoldCall({ ...call, ...part }, level + 1) : refuse())) ?? refuse();
}

function refuse(): never {
  throw rpcErrors.invalidParams('The calls within "multicall" cannot be read');
}
