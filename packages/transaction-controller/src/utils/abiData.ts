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
  const list = readNumberAt(args, 32 * index);
  const count = readNumberAt(args, list);
  let room = args.length - count * WORD_LENGTH;
  // Written as a negation so that NaN is refused too.
  if (!(room >= 0)) return undefined;
  const items: Hex[] = [];
  for (let position = 0; position < count; position += 1) {
    const start = list + 32 + readNumberAt(args, list + 32 + 32 * position);
    const length = 2 * readNumberAt(args, start);
    const item = args.slice(2 * start + WORD_LENGTH, 2 * start + WORD_LENGTH + length);
    room -= WORD_LENGTH + length;
    if (item.length !== length || room < 0) return undefined;
    items.push(`0x${item}`);
  }
  return items;
}
