/*
 * Converts bytes to letters and back, two letters for each byte, with the CRC-32 of the content as
 * the last four bytes. Both directions use the same table, once as a list by byte and once as a
 * map by letter pair. Decoding returns the content only if the length, the letters and the
 * checksum hold, and otherwise throws a `UniformResourceError`.
 */
import { crc32, toUint32Bytes } from './crc32';
import { UniformResourceError } from './errors';

/** The first and last letters of the 256 words that represent bytes, in the order of the bytes. */
const LETTERS =
  'aeadaoaxaaahamatayasbkbdbnbtbabsbebybgbwbbbzcmchcscfcycwcecackctcxclcpcndkdadsdidedtdrdndwdpdmdldyeheyeo' +
  'eeecenemetesftfrfnfsfmfhfzfpfwfxfyfefgflfdgagegrgsgtglgwgdgygmgughgohfhghdhkhthphhhlhyhehnhsidiaieihiyio' +
  'isinimjejzjnjtjljojsjpjkjykpkoktkskkknkgkekikblblalylflslrlplnltloldlelulklgmnmymhmemomumwmdmtmsmknlnynd' +
  'nsntnnnenboyoeotoxonolospdptpkpypspmplpepfpaprqdqzrerprlrorhrdrkrfryrnrsrtsesasrssskswstspsosgsbsfsntotk' +
  'titttdtetytltbtstptatnuyuoutueurvtvyvovlvevwvavdvswlwdwmwpwewywswtwnwzwfwkykynylyaytzszoztzczezm';

const PAIRS = Array.from({ length: 256 }, (_, byte) => LETTERS.slice(byte * 2, byte * 2 + 2));
const BYTES: ReadonlyMap<string, number> = new Map(PAIRS.map((pair, byte) => [pair, byte]));

/**
 * In bytes, so the checksum takes eight letters.
 */
const CHECKSUM_LENGTH = 4;

/** Encodes each byte as two letters, and adds a checksum at the end. */
export function encodeBytewords(bytes: Uint8Array): string {
  // Five bytes become nine with the checksum, and so 18 letters.
  return Array.from([...bytes, ...toUint32Bytes(crc32(bytes))], (byte) => PAIRS[byte]).join('');
}

export function decodeBytewords(text: string): Uint8Array {
  // Text of eight letters or fewer has no room for content beside the checksum, so empty content
  // is refused too.
  if (text.length % 2 || text.length <= CHECKSUM_LENGTH * 2) throw new UniformResourceError('The code is cut off');
  const all = Uint8Array.from({ length: text.length / 2 }, (_, place) => {
    // The lookup knows lowercase pairs only, so the caller has to lowercase the text first.
    const byte = BYTES.get(text.slice(place * 2, place * 2 + 2));
    if (byte === undefined) throw new UniformResourceError('The code holds letters that mean nothing');
    return byte;
  });
  const bytes = all.slice(0, -CHECKSUM_LENGTH);
  const checksum = toUint32Bytes(crc32(bytes));
  if (!checksum.every((byte, place) => byte === all[bytes.length + place])) {
    throw new UniformResourceError('The checksum of the code is wrong');
  }
  return bytes;
}
