export { askWalletMoxel } from './askWalletMoxel';
export { createChainGate, createMoxelMiddleware } from './createMoxelMiddleware';
export { getClientConfig } from './getClientConfig';
export { getLocalizedManifest, getMoxelName, stripMoxelPrefix } from './getMoxelName';
export { ensureMoxelsMayStart, homeRest } from './homeRest';
export { moxelKeyringV2AdaptedAsV1Builder, moxelKeyringV2Builder } from './keyring/builders';
export { getLegacyMoxelKeyringBuilderMessenger } from './keyring/messenger';
export { isProtocolAllowed, keyringMoxelPermissionsBuilder } from './keyringMoxelPermissionsBuilder';
export { MoxelsExecutionWebView } from './MoxelsExecutionWebView';
export { moxelMethodMiddlewareBuilder } from './moxelMethodMiddlewareBuilder';
export { isOnboardingComplete } from './onboarding';
export { EndowmentPermissions, ExcludedMoxelEndowments, ExcludedMoxelPermissions } from './permissions';
export { sandboxHost } from './sandboxHost';
export {
  fetchStellarAssets,
  requestStellarChangeTrustOptAdd,
  requestStellarChangeTrustOptDelete,
} from './stellarTrustLines';
export {
  claimTrxRewards,
  claimUnstakedTrx,
  lacksTrxVotes,
  stakeTrx,
  type TronResource,
  type TrxClaimAnswer,
  toClaimAnswer,
  unstakeTrx,
  voteTrx,
} from './tronStaking';
export {
  BITCOIN_WALLET_NAME,
  BitcoinWalletMoxelSender,
  handleMoxelRequest,
  SOLANA_WALLET_NAME,
  SolanaWalletMoxelSender,
  STELLAR_WALLET_NAME,
  StellarWalletMoxelSender,
  TRON_WALLET_NAME,
  TronWalletMoxelSender,
} from './walletMoxels';
export { type KeyringMessenger, withMoxelKeyring } from './withMoxelKeyring';
