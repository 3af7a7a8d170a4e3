import { type CaipAssetType, normalizeAssetId } from '@nembra/primitives';
import type { Engine } from '../Engine';

/**
 * Lists a token that an account receives. Token detection does not add tokens that the user has hidden, and may be
 * switched off. Without this, the money would seem to be lost.
 */
export async function listReceivedToken(
  { AccountsController, AssetsController, PreferencesController }: Engine['context'],
  { address, assetId: givenAssetId }: { address: string; assetId: CaipAssetType },
): Promise<void> {
  const holder = AccountsController.getAccountByAddress(address);
  const assetId = normalizeAssetId(givenAssetId);
  if (!holder || assetId.includes('/slip44:')) return;
  const { assetsBalance, assetPreferences } = AssetsController.state;
  const isFound = PreferencesController.state.useTokenDetection || assetsBalance[holder.id]?.[assetId] !== undefined;
  if (isFound && !assetPreferences[assetId]?.hidden) return;
  // The token is listed first, so only reading its balance can fail.
  await AssetsController.addCustomAsset(holder.id, assetId).catch(() => undefined);
}
