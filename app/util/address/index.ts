export {
  areAddressesEqual,
  formatAddress,
  isEthAddress,
  isValidHexAddress,
  renderFullAddress,
  renderShortAddress,
  resemblesAddress,
  safeToChecksumAddress,
  toChecksumAddress,
  toFormattedAddress,
} from '@nembra/primitives';
export * from './accountName';
export * from './isValidAddressInputViaQRCode';
export * from './ownAccounts';
