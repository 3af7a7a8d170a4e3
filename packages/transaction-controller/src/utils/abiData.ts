import type { Hex } from '@nembra/primitives';

// In hex digits. An argument takes one word; the word of a list holds the byte offset where the list begins.
const WORD_LENGTH = 64;

/** The number at a byte offset of encoded arguments. NaN when the data end before it. */
export function readNumberAt(args: string, byte: number): number {
  const word = args.slice(2 * byte, 2 * byte + WORD_LENGTH);
  return word.length === WORD_LENGTH ? Number(`0x${word}`) : Number.NaN;
}

/**
 * The items of the `bytes[]` argument at an index. Returns undefined when an item lies outside of the data, where
 * only a contract finds it, or when many items overlap: a few bytes could then expand to more than a phone's memory.
 */
export function readByteList(args: string, index: number): Hex[] | undefined {
  return readList(args, index, (start) => readBytesAt(args, start));
}

/** A call to another contract within encoded arguments. */
export type EncodedCall = { to: Hex; value: Hex; data: Hex };

/** The items of the `(address,address,uint256,bytes)[]` argument at an index, as `readByteList` reads its own. */
export function readCallList(args: string, index: number): EncodedCall[] | undefined {
  const calls: EncodedCall[] = [];
  const contents = readList(args, index, (start) => {
    const call = readCallAt(args, start);
    if (call) calls.push(call);
    return call?.data;
  });
  return contents && calls;
}

/** The call that begins at a byte offset: its target, the account that it is for, its coins and its data. */
export function readCallAt(args: string, byte: number): EncodedCall | undefined {
  const word = (index: number) => args.slice(2 * byte + index * WORD_LENGTH, 2 * byte + (index + 1) * WORD_LENGTH);
  const data = readBytesAt(args, byte + readNumberAt(args, byte + 96));
  return data && { to: `0x${word(0).slice(-40)}`, value: `0x${word(2).replace(/^0+(?=.)/, '')}`, data };
}

function readBytesAt(args: string, byte: number): Hex | undefined {
  const length = 2 * readNumberAt(args, byte);
  const bytes = args.slice(2 * byte + WORD_LENGTH, 2 * byte + WORD_LENGTH + length);
  return bytes.length === length ? `0x${bytes}` : undefined;
}

function readList(args: string, index: number, readItem: (byte: number) => Hex | undefined): Hex[] | undefined {
  const list = readNumberAt(args, 32 * index);
  const count = readNumberAt(args, list);
  let room = args.length - count * WORD_LENGTH;
  // Written as a negation so that NaN is refused too.
  if (!(room >= 0)) return undefined;
  const items: Hex[] = [];
  for (let position = 0; position < count; position += 1) {
    const item = readItem(list + 32 + readNumberAt(args, list + 32 + 32 * position));
    room -= WORD_LENGTH + (item?.length ?? 0) - '0x'.length;
    if (!item || room < 0) return undefined;
    items.push(item);
  }
  return items;
}
