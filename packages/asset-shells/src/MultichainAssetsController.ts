import {
  type AssetIdsByAccount,
  type MultichainAssetsMetadata,
  toMultichainAccountsAssets,
  toMultichainAssetsMetadata,
  toMultichainIgnoredAssets,
} from '@nembra/asset-views';
import type { CaipAssetType } from '@nembra/primitives';
import { AssetShell, type Holdings, readHoldings, type ShellOptions } from './AssetShell';

export type MultichainAssetsControllerState = {
  assetsMetadata: MultichainAssetsMetadata;
  accountsAssets: AssetIdsByAccount;
  allIgnoredAssets: AssetIdsByAccount;
};

const name = 'MultichainAssetsController';

export class MultichainAssetsController extends AssetShell<typeof name, MultichainAssetsControllerState, Holdings> {
  constructor(options: ShellOptions<typeof name>) {
    const empty = { assetsMetadata: {}, accountsAssets: {}, allIgnoredAssets: {} };
    const derive = (holdings: Holdings) => ({
      assetsMetadata: toMultichainAssetsMetadata(holdings),
      accountsAssets: toMultichainAccountsAssets(holdings),
      allIgnoredAssets: toMultichainIgnoredAssets(holdings),
    });
    // In the dialogs of Moxels, users choose from these assets, so the state stays complete.
    super({ name, empty, read: readHoldings, derive }, { ...options, isDeprecated: () => false });
  }

  /** An asset is hidden for all accounts at once. */
  async ignoreAssets(assetIds: readonly CaipAssetType[], _accountId: string): Promise<void> {
    for (const assetId of assetIds) this.messenger.call('AssetsController:hideAsset', assetId);
  }
}
