export { AddNetworkSheet, type AddNetworkSheetProps } from './add/AddNetworkSheet';
export { addNetworkIfMissing } from './add/addNetworkIfMissing';
export { type NetworkToApprove, toNetworkToApprove } from './add/NetworkToApprove';
export { NetworkVerificationInfo } from './add/NetworkVerificationInfo';
export { useAddPopularNetwork } from './add/useAddPopularNetwork';
export { NetworkConnectionBanner } from './banner/NetworkConnectionBanner';
export { NetworkListBottomSheet } from './lists/NetworkListBottomSheet';
export {
  NetworkType,
  type ProcessedNetwork,
  useNetworksByCustomNamespace,
  useNetworksByNamespace,
  useUsableNetworks,
} from './lists/useNetworksByNamespace';
export { useNetworkSelection } from './manager/useNetworkSelection';
export {
  consumeSuppressedNetworkAddedToast,
  handleShowNetworkActiveToast,
  shouldShowNetworkListToast,
  suppressNetworkAddedToast,
} from './networkToasts';
export { multiRpcSheet } from './selector/multiRpcSheet';
export { NETWORK_SELECTOR_SOURCE_VALUES, NETWORK_SELECTOR_SOURCES } from './selector/NetworkSelector';
