/*
 * Names two traces and counts what the assets state contains. The result has numbers only, so no
 * account, asset or amount gets into a trace through it.
 */
import type { TraceRequest } from '@nembra/controller-host';
import { getChainIdOfAsset } from '@nembra/primitives';
import type { AssetsControllerState } from './types';

export const STATE_SIZE_TRACE = 'Assets State Size';
export const SUBSCRIPTION_FAILURE_TRACE = 'Assets Subscription Failure';

/** Records an event without a duration. */
export type EmitTrace = (request: TraceRequest) => void;

export function measureState({ assetsBalance, assetsInfo, assetsPrice, customAssets }: AssetsControllerState) {
  // One entry for each pair of account and asset: if two accounts have the same asset, that makes
  // two entries here but one in the set below.
  const entries = Object.values(assetsBalance).flatMap((balances) => Object.keys(balances));
  const assetIds = new Set(entries);
  return {
    balance_entries: entries.length,
    balance_accounts: Object.keys(assetsBalance).length,
    asset_count: assetIds.size,
    unique_asset_count: assetIds.size,
    network_count: new Set([...assetIds].map(getChainIdOfAsset).filter(Boolean)).size,
    metadata_entries: Object.keys(assetsInfo).length,
    price_entries: Object.keys(assetsPrice).length,
    custom_asset_entries: Object.values(customAssets).flat().length,
  };
}
