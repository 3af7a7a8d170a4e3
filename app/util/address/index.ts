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
export { cacheENSName, getCachedENSName, isDefaultAccountName, renderAccountName } from './accountName';
export { getOwnContractName } from './getOwnContractName';
export { getTokenDetails } from './getTokenDetails';
export { isValidAddressInputViaQRCode } from './isValidAddressInputViaQRCode';
export {
  type AddressAccountType,
  asksForEachSignature,
  getAddressAccountType,
  getInternalAccountByAddress,
  getLabelTextByInternalAccount,
  isHardwareAccount,
  isHDOrFirstPartyMoxelAccount,
  isQRHardwareAccount,
} from './ownAccounts';
