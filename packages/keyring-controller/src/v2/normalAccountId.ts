import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';

/**
 * The id of an ordinary account. It is the same for every spelling of the address, on every phone, and must never
 * change.
 */
export function getUUIDFromAddressOfNormalAccount(address: string): string {
  return toUuid(getUUIDOptionsFromAddressOfNormalAccount(address).random);
}

/** Bytes of the address's hash replace the random ones of a UUID. */
export function getUUIDOptionsFromAddressOfNormalAccount(address: string): { random: Uint8Array } {
  return { random: sha256(utf8ToBytes(address.toLowerCase())).slice(0, 16) };
}

function toUuid(random: Uint8Array): string {
  const bytes = Uint8Array.from(random);
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}
