import { type Hex, rpcErrors } from '@nembra/primitives';
import { hexToString, size, stringToHex } from 'viem';

/**
 * The limit for a message as it is sent. It is shown completely, and a longer one would block the screen for seconds.
 */
const MOST_LETTERS = 262_144;

/** The bytes of a dapp's message: a hex string with "0x" is decoded, anything else is text. */
export function toMessageBytes(data: unknown): Hex {
  if (typeof data !== 'string' || data === '') throw rpcErrors.invalidParams('The message must be a text.');
  if (data.length > MOST_LETTERS) throw rpcErrors.invalidParams('The message is too long.');
  const digits = /^0x([0-9a-f]*)$/i.exec(data)?.[1];
  if (digits === undefined) return stringToHex(data);
  return `0x${digits.length % 2 === 0 ? '' : '0'}${digits.toLowerCase()}`;
}

/** A message's bytes as text; undefined when they are not valid text. */
export function decodeMessage(data: Hex): string | undefined {
  const text = decodeLeniently(data);
  return stringToHex(text) === data ? text : undefined;
}

/** Only simple characters count as text: with more of them, an attacker could find a hash that looks like text. */
const WORDS = /^[\w .,:!?'-]{32}$/;

/** Whether a message has the length of a hash and is not clearly text. */
export const mayBeHash = (data: Hex): boolean => size(data) === 32 && !WORDS.test(decodeLeniently(data));

/** Decodes the bytes as text and tolerates invalid ones. */
export function decodeLeniently(data: Hex): string {
  return hexToString(data);
}
