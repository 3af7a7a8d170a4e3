/**
 * Computes the CRC-32 checksum with a table of 256 precomputed steps, one lookup per byte, and
 * splits such numbers into four bytes, highest first.
 */
const TABLE = Uint32Array.from({ length: 256 }, (_, start) => {
  let value = start;
  for (let bit = 0; bit < 8; bit += 1) value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1;
  return value;
});

export function crc32(bytes: Uint8Array): number {
  let sum = 0xffffffff;
  for (const byte of bytes) sum = (sum >>> 8) ^ TABLE[(sum ^ byte) & 0xff]!;
  // XOR yields a signed number in JavaScript; the shift by zero makes it unsigned, as comparisons
  // with decoded checksums need.
  return (sum ^ 0xffffffff) >>> 0;
}

export function toUint32Bytes(value: number): Uint8Array {
  return Uint8Array.of(value >>> 24, value >>> 16, value >>> 8, value);
}
