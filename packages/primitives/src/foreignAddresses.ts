import { sha256 } from '@noble/hashes/sha256';
import { base32nopad, base58, bech32, bech32m, createBase58check } from '@scure/base';

const base58check = createBase58check(sha256);

const BITCOIN_KEY_HASH = 0x00;
const BITCOIN_SCRIPT_HASH = 0x05;
const TRON_ACCOUNT = 0x41;
const STELLAR_ACCOUNT = 6 << 3;

/** Whether a string is a Bitcoin mainnet address of any kind. */
export function isBtcMainnetAddress(text: string): boolean {
  const decoded = decode(() => base58check.decode(text));
  if (decoded) return decoded.length === 21 && [BITCOIN_KEY_HASH, BITCOIN_SCRIPT_HASH].includes(decoded[0]!);
  return isBtcSegwitAddress(text);
}

/** Whether a string is a Solana address. It has no checksum: any 32 bytes are valid. */
export function isSolanaAddress(text: string): boolean {
  return decode(() => base58.decode(text))?.length === 32;
}

export function isTronAddress(text: string): boolean {
  const decoded = decode(() => base58check.decode(text));
  return decoded?.length === 21 && decoded[0] === TRON_ACCOUNT;
}

export function isStellarAddress(text: string): boolean {
  const decoded = decode(() => base32nopad.decode(text));
  if (decoded?.length !== 35 || decoded[0] !== STELLAR_ACCOUNT) return false;
  const checksum = crc16(decoded.subarray(0, 33));
  return decoded[33] === (checksum & 0xff) && decoded[34] === checksum >> 8;
}

/** The address of a Stellar account, from its public key. */
export function toStellarAddress(publicKey: Uint8Array): string {
  const payload = Uint8Array.of(STELLAR_ACCOUNT, ...publicKey);
  const checksum = crc16(payload);
  return base32nopad.encode(Uint8Array.of(...payload, checksum & 0xff, checksum >> 8));
}

function isBtcSegwitAddress(text: string): boolean {
  // Version 0 has its own checksum; an address with the checksum of the other versions is mistyped.
  const codings = [
    { coding: bech32, isVersion: (version: number) => version === 0 },
    { coding: bech32m, isVersion: (version: number) => version >= 1 && version <= 16 },
  ];
  return codings.some(({ coding, isVersion }) =>
    decode(() => {
      const { prefix, words } = coding.decode(text as `${string}1${string}`);
      const [version = -1, ...program] = words;
      const { length } = coding.fromWords(program);
      const isLength = version === 0 ? length === 20 || length === 32 : length >= 2 && length <= 40;
      return prefix === 'bc' && isVersion(version) && isLength;
    }),
  );
}

// CRC-16/XMODEM.
function crc16(data: Uint8Array): number {
  let crc = 0;
  for (const byte of data) {
    crc ^= byte << 8;
    for (let bit = 0; bit < 8; bit++) crc = (crc & 0x8000 ? (crc << 1) ^ 0x1021 : crc << 1) & 0xffff;
  }
  return crc;
}

function decode<Decoded>(read: () => Decoded): Decoded | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}
