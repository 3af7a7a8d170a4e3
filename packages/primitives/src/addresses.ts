import { keccak_256 } from '@noble/hashes/sha3';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import type { Hex } from './hex';

/** The length of an Ethereum address, including "0x". */
export const ADDRESS_LENGTH = 42;

export type HexAddressOptions = {
  /** Accept an address without "0x". */
  allowNonPrefixed?: boolean;
  /** Refuse an address in mixed case whose checksum is wrong. */
  mixedCaseUseChecksum?: boolean;
};

/** Whether a value is an EVM address. */
export function isValidHexAddress(
  text: unknown,
  { allowNonPrefixed = false, mixedCaseUseChecksum = false }: HexAddressOptions = {},
): text is Hex {
  if (typeof text !== 'string') return false;
  const address = allowNonPrefixed && !text.startsWith('0x') ? `0x${text}` : text;
  if (!resemblesAddress(address)) return false;
  return !mixedCaseUseChecksum || !isMixedCase(address) || toChecksumAddress(address) === address;
}

/** Whether a value is an EVM address with a correct checksum or none. */
export function isEthAddress(text: unknown): text is Hex {
  return isValidHexAddress(text, { mixedCaseUseChecksum: true });
}

/** Whether a string has the format of an EVM address: "0x" and 40 hex digits. */
export function resemblesAddress(text: string): text is Hex {
  return /^0x[0-9a-fA-F]{40}$/.test(text);
}

/** Whether a string looks like an EVM address with a wrong length or a wrong character. */
export function isNearlyAddress(text: string): boolean {
  return /^0x[0-9a-z]{30,50}$/i.test(text);
}

// Lists compare the same few addresses repeatedly, and the hash is slow on a phone.
const checksumAddresses = new Map<string, Hex>();
const MAX_REMEMBERED = 2_000;

/** The EIP-55 form of an EVM address. Throws for any other string. */
export function toChecksumAddress(address: string): Hex {
  const remembered = checksumAddresses.get(address);
  if (remembered) return remembered;
  if (!resemblesAddress(address)) throw new Error(`Invalid address: ${address}`);
  const digits = address.slice(2).toLowerCase();
  const hash = bytesToHex(keccak_256(utf8ToBytes(digits)));
  const checksummed = Array.from(digits, (digit, index) => (hash[index]! >= '8' ? digit.toUpperCase() : digit)).join(
    '',
  );
  if (checksumAddresses.size >= MAX_REMEMBERED) checksumAddresses.clear();
  checksumAddresses.set(address, `0x${checksummed}`);
  return `0x${checksummed}`;
}

/** The EIP-55 form of an EVM address, or undefined for any other value. */
export function safeToChecksumAddress(address: unknown): Hex | undefined {
  return typeof address === 'string' && resemblesAddress(address) ? toChecksumAddress(address) : undefined;
}

/** The form in which an address is shown: with its checksum on EVM chains, else unchanged. */
export function toFormattedAddress(address: string): string {
  return safeToChecksumAddress(address) ?? address;
}

/** Compares two addresses without regard to case. Missing addresses are never equal. */
export function areAddressesEqual(left: string | undefined, right: string | undefined): boolean {
  return Boolean(left) && left?.toLowerCase() === right?.toLowerCase();
}

/** Compares addresses of any chain without hashing them. Case matters on all chains except EVM chains. */
export function isSameAddress(left: string, right: string): boolean {
  return left === right || (resemblesAddress(left) && resemblesAddress(right) && areAddressesEqual(left, right));
}

/**
 * Returns "0xf39F…2266", for example. Screens pass no `chars`, since users recognise an address only if it is
 * shortened the same way everywhere.
 */
export function renderShortAddress(address: string, chars = 4): string {
  const text = toFormattedAddress(address);
  const head = text.startsWith('0x') ? chars + 2 : chars;
  return text.length <= head + chars + 1 ? text : `${text.slice(0, head)}…${text.slice(-chars)}`;
}

export function renderFullAddress(address: string): string {
  return toFormattedAddress(address);
}

export function formatAddress(address: string, type: 'full' | 'short'): string {
  return type === 'full' ? renderFullAddress(address) : renderShortAddress(address);
}

function isMixedCase(address: string): boolean {
  const digits = address.slice(2);
  return /[a-f]/.test(digits) && /[A-F]/.test(digits);
}
