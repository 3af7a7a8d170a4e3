/** Methods that need a permission with the method's own name. */
export const RestrictedMethods = Object.freeze({
  eth_accounts: 'eth_accounts',
  moxel_notify: 'moxel_notify',
  moxel_dialog: 'moxel_dialog',
  moxel_manageState: 'moxel_manageState',
  moxel_getBip32PublicKey: 'moxel_getBip32PublicKey',
  moxel_getBip32Entropy: 'moxel_getBip32Entropy',
  moxel_getBip44Entropy: 'moxel_getBip44Entropy',
  moxel_getEntropy: 'moxel_getEntropy',
  wallet_moxel: 'wallet_moxel',
} as const);
