/*
 * Checks the encoder against fixed texts and the decoder against the encoder. Messages come from a
 * seeded generator, so each run sees the same parts. The reading tests drop, alter or mix parts of
 * different records, and then expect the decoder to finish with the right one.
 */
import { encode } from 'cborg';
import { describe, expect, it } from 'vitest';
import { encodeBytewords } from './bytewords';
import { URDecoder } from './URDecoder';
import { UREncoder } from './UREncoder';
import { Xoshiro256 } from './Xoshiro256';

/**
 * The CBOR head adds to the length: 256 random bytes become 259, and 20 become 21.
 */
function randomMessage(seed: string, length: number): Uint8Array {
  const random = new Xoshiro256(new TextEncoder().encode(seed));
  return encode(Uint8Array.from({ length }, () => random.nextBelow(256)));
}

/**
 * With fragments of at most 30 bytes, its 259 bytes make nine parts of 29.
 */
const wolf = { type: 'bytes', cbor: randomMessage('Wolf', 256) };

/**
 * For a record that fits in one code, the same text is repeated `count` times.
 */
function partsOf(resource: { type: string; cbor: Uint8Array }, count: number, maxFragmentLength = 30): string[] {
  const encoder = new UREncoder(resource, maxFragmentLength);
  return Array.from({ length: count }, () => encoder.nextPart());
}

it('encodes the same parts as other implementations', () => {
  const parts = partsOf(wolf, 20);
  // The keys are part numbers, which start at 1. Part 1 is a plain fragment; 11 and 20 lie above
  // the nine fragments and are mixtures.
  const published = {
    1: 'ur:bytes/1-9/lpadascfadaxcywenbpljkhdcahkadaemejtswhhylkepmykhhtsytsnoyoyaxaedsuttydmmhhpktpmsrjtdkgslpgh',
    11: 'ur:bytes/11-9/lpbdascfadaxcywenbpljkhdcahelbknlkuejnbadmssfhfrdpsbiegecpasvssovlgeykssjykklronvsjkvetiiapk',
    20: 'ur:bytes/20-9/lpbbascfadaxcywenbpljkhdcayapmrleeleaxpasfrtrdkncffwjyjzgyetdmlewtkpktgllepfrltataztksmhkbot',
  };
  for (const [number, text] of Object.entries(published)) expect(parts[Number(number) - 1]).toBe(text);
});

describe('reading', () => {
  it.each([
    { name: 'a single code', length: 20, keep: () => true },
    { name: 'every part', length: 256, keep: () => true },
    { name: 'every third part', length: 256, keep: (place: number) => place % 3 === 1 },
    { name: 'only mixtures', length: 3000, keep: (place: number) => place > 110 },
  ])('completes from $name', ({ length, keep }) => {
    // Length 3000 gives 3003 bytes and 101 fragments, so places above 110 hold mixtures only.
    // Length 20 gives a single code.
    const resource = { type: 'bytes', cbor: randomMessage('Any', length) };
    const decoder = new URDecoder();
    for (const [place, part] of partsOf(resource, 1200).entries()) {
      // Alternating case shows that capital letters are read too. Parts stop at success, since the
      // decoder then refuses them.
      if (keep(place) && !decoder.isSuccess()) decoder.receivePart(place % 2 ? part.toUpperCase() : part);
    }
    expect(decoder.resultUR()).toEqual(resource);
  });

  // Adds a valid checksum to any fields, so that a refusal comes from the checks on the fields and
  // not from the letters.
  const part = (fields: unknown[], number = `${fields[0]}-${fields[1]}`) =>
    `ur:bytes/${number}/${encodeBytewords(encode(fields))}`;
  const [first, ...rest] = partsOf(wolf, 9) as [string, ...string[]];
  it.each([
    { name: 'a letter that was misread', text: first.replace('lpadas', 'lpadat') },
    { name: 'a changed byte', text: first.replace('lpadas', 'lpaoas') },
    { name: 'a part without its end', text: first.slice(0, -10) },
    { name: 'a huge length', text: part([1, 2, 4_000_000_000, 7, new Uint8Array(2_000)]) },
    { name: 'a huge count', text: part([1, 4_000_000_000, 4_000_000_000, 7, new Uint8Array(1)]) },
    { name: 'no data', text: part([1, 9, 259, 7, new Uint8Array(0)]) },
    { name: 'a number of its own', text: part([1, 9, 259, 7, new Uint8Array(29)], '2-9') },
    { name: 'another record', text: part([1, 9, 259]) },
    { name: 'no body', text: 'ur:bytes' },
  ])('refuses $name, and continues', ({ text }) => {
    const decoder = new URDecoder();
    expect(decoder.receivePart(first)).toBe(true);
    expect(decoder.receivePart(text)).toBe(false);
    expect(decoder.isError()).toBe(true);
    // The first part must have survived the refused text, because these eight alone leave one
    // fragment unknown.
    for (const good of rest) expect(decoder.receivePart(good)).toBe(true);
    expect(decoder.resultUR()).toEqual(wolf);
  });

  it('switches to another code when the user does, and ignores parts that never fit', () => {
    const decoder = new URDecoder();
    // Two parts of four bytes fit the claimed length of 8 but not the checksum 1234, so the second
    // one makes the decoder drop both.
    const lies = [1, 2].map((sequence) => part([sequence, 2, 8, 1234, Uint8Array.of(1, 2, 3, sequence)]));
    for (const lie of lies) decoder.receivePart(lie);
    expect(decoder.isSuccess()).toBe(false);
    // Eight of nine parts leave this record unfinished when the parts of `wolf` take over.
    for (const other of partsOf({ type: 'bytes', cbor: randomMessage('Other', 256) }, 8)) decoder.receivePart(other);
    for (const good of [first, ...rest]) decoder.receivePart(good);
    expect(decoder.resultUR()).toEqual(wolf);
  });
});
