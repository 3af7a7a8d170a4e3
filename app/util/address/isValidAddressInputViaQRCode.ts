import {
  isBtcMainnetAddress,
  isEthAddress,
  isSolanaAddress,
  isStellarAddress,
  isTronAddress,
} from '@nembra/primitives';

const KINDS = [isEthAddress, isBtcMainnetAddress, isSolanaAddress, isTronAddress, isStellarAddress];

/** Tells whether a scanned text is an address to which the wallet can send. */
export function isValidAddressInputViaQRCode(text: string): boolean {
  if (KINDS.some((isAddress) => isAddress(text))) return true;
  // "ethereum:<address>@<chain id>?value=…"; the checksum is verified here too.
  const [, path] = /^ethereum:([^@?#]*)/i.exec(text) ?? [];
  return isEthAddress(path);
}
