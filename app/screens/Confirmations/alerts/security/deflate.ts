const WINDOW = 32_768;
const LONGEST_MATCH = 258;
const SHORTEST_MATCH = 3;
const END_OF_BLOCK = 256;

/** Compresses into one raw deflate block with the fixed codes (RFC 1951). The phone has no compressor of its own. */
export function deflate(bytes: Uint8Array): Uint8Array {
  const output: number[] = [];
  let bitCount = 0;
  const writeBit = (bit: number) => {
    output[bitCount >> 3] = (output[bitCount >> 3] ?? 0) | (bit << (bitCount & 7));
    bitCount += 1;
  };
  const writeNumber = (value: number, bits: number) => {
    for (let at = 0; at < bits; at++) writeBit((value >> at) & 1);
  };
  const writeCode = (code: number, bits: number) => {
    for (let at = bits - 1; at >= 0; at--) writeBit((code >> at) & 1);
  };
  const writeSymbol = (symbol: number) => {
    if (symbol < 144) writeCode(0x30 + symbol, 8);
    else if (symbol < 256) writeCode(0x190 + symbol - 144, 9);
    else if (symbol < 280) writeCode(symbol - 256, 7);
    else writeCode(0xc0 + symbol - 280, 8);
  };

  // The last block, with fixed codes.
  writeNumber(0b011, 3);
  const lastSeen = new Map<number, number>();
  for (let at = 0; at < bytes.length; ) {
    const head = (bytes[at]! << 16) | ((bytes[at + 1] ?? 0) << 8) | (bytes[at + 2] ?? 0);
    const earlier = lastSeen.get(head) ?? -WINDOW - 1;
    lastSeen.set(head, at);
    const longest = at - earlier <= WINDOW ? Math.min(LONGEST_MATCH, bytes.length - at) : 0;
    let length = 0;
    while (length < longest && bytes[earlier + length] === bytes[at + length]) length += 1;
    if (length < SHORTEST_MATCH) {
      writeSymbol(bytes[at++]!);
      continue;
    }
    const size = length === LONGEST_MATCH ? { code: 28, extra: 0, bits: 0 } : toCode(length - SHORTEST_MATCH, 2);
    writeSymbol(END_OF_BLOCK + 1 + size.code);
    writeNumber(size.extra, size.bits);
    const distance = toCode(at - earlier - 1, 1);
    writeCode(distance.code, 5);
    writeNumber(distance.extra, distance.bits);
    at += length;
  }
  writeSymbol(END_OF_BLOCK);
  return Uint8Array.from(output);
}

/** A code holds the highest bits of a length or a distance; the rest follow it as they are. */
function toCode(value: number, keptBits: number): { code: number; extra: number; bits: number } {
  const bits = Math.max(0, 31 - Math.clz32(value) - keptBits);
  return { code: (bits << keptBits) + (value >> bits), extra: value & ((1 << bits) - 1), bits };
}
