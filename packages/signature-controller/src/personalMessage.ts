import { type Hex, rpcErrors } from '@nembra/primitives';
import { hexToString, size, stringToHex } from 'viem';

/** Of the message as it is sent. All of it is drawn, and a longer one would hold the screen for seconds. */
const MOST_LETTERS = 262_144;

/** The bytes that a page means: hexadecimal digits after "0x" are bytes, anything else is text. */
export function toMessageBytes(data: unknown): Hex {
  if (typeof data !== 'string' || data === '') throw rpcErrors.invalidParams('The message must be a text.');
  if (data.length > MOST_LETTERS) throw rpcErrors.invalidParams('The message is too long.');
  const digits = /^0x([0-9a-f]*)$/i.exec(data)?.[1];
  if (digits === undefined) return stringToHex(data);
  return `0x${digits.length % 2 === 0 ? '' : '0'}${digits.toLowerCase()}`;
}

/** The text in the bytes of a message; nothing when they are none. */
export function decodeMessage(data: Hex): string | undefined {
  const text = decodeLeniently(data);
  return stringToHex(text) === data ? text : undefined;
}

/** Plain words of this length. Among other signs, somebody with time could find a hash that passes for text. */
const WORDS = /^[\w .,:!?'-]{32}$/;

/** Whether a message has the size of a hash, and says nothing that would make it another thing. */
export const mayBeHash = (data: Hex): boolean => size(data) === 32 && !WORDS.test(decodeLeniently(data));

/** What a reader makes of the bytes who passes over those that are no text. */
export function decodeLeniently(data: Hex): string {
  return hexToString(data);
}
