import type { Hex } from '@nembra/primitives';

// These calls are written without a library for contracts, because the wallet needs them while it starts.
const BALANCE_OF = '0x70a08231';
const TRANSFER = '0xa9059cbb';
const TRANSFER_CALL = new RegExp(`^${TRANSFER}0{24}([0-9a-f]{40})([0-9a-f]{64})$`, 'i');

/** Encodes an address as an argument of a call or a topic of a log, without "0x". */
export const encodeAddress = (address: string): string => address.slice(2).toLowerCase().padStart(64, '0');

export const encodeBalanceOf = (owner: string): Hex => `${BALANCE_OF}${encodeAddress(owner)}`;

export const encodeTokenTransfer = (recipient: string, amount: bigint): Hex =>
  `${TRANSFER}${encodeAddress(recipient)}${amount.toString(16).padStart(64, '0')}`;

/** The recipient and amount of a token transfer. Undefined for any other call. */
export function decodeTokenTransfer(data: string | undefined): { recipient: Hex; amount: bigint } | undefined {
  const [, recipient, amount] = TRANSFER_CALL.exec(data ?? '') ?? [];
  return recipient ? { recipient: `0x${recipient}`, amount: BigInt(`0x${amount}`) } : undefined;
}
