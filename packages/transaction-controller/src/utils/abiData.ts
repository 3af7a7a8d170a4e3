import type { Hex } from '@nembra/primitives';

// In letters. An argument takes one word; that of a list says at which byte the list begins.
const WORD_LENGTH = 64;

/** The number at a byte of encoded arguments. NaN where they end before it does. */
export function readNumberAt(args: string, byte: number): number {
  const word = args.slice(2 * byte, 2 * byte + WORD_LENGTH);
  return word.length === WORD_LENGTH ? Number(`0x${word}`) : Number.NaN;
}

/**
 * The items of the argument `bytes[]` at an index. Nothing when one lies outside of the data, where only a contract finds
 * it, or when many lie in one place: a few bytes could then stand for more than a phone can hold.
 */
export function readByteList(args: string, index: number): Hex[] | undefined {
  const list = readNumberAt(args, 32 * index);
  const count = readNumberAt(args, list);
  let room = args.length - count * WORD_LENGTH;
  // Also where there is no number.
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
