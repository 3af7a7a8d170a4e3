/*
 * Converts pushed balance entries into a partial response to merge into the state. The outer
 * function rejects a push without a list of updates and chooses the asset type, while the inner
 * one checks each entry and collects balances and metadata under the same normalised id.
 */
import {
  type CaipAssetType,
  type CaipChainId,
  cleanLabel,
  fromTokenMinimalUnit,
  isCaipAssetType,
  isValidDecimals,
  readAmount,
  safeNormalizeAssetId,
} from '@nembra/primitives';
import type { AssetInfo, DataResponse } from './types';

export const PUSH_SOURCE_NAME = 'BackendWebsocketDataSource';

/** An unchecked entry from the back end. The amount is in smallest units, decimal or hex. */
export type BalancePushEntry = {
  asset?: { type?: unknown; unit?: unknown; decimals?: unknown };
  postBalance?: { amount?: unknown };
} | null;

export type BalancePush = { address?: string; chain?: CaipChainId; updates?: BalancePushEntry[] };

/** Returns undefined when no entry of the push can be used. */
export function buildAssetsBalanceUpdateFromPush(
  { updates }: BalancePush,
  accountId: string,
): DataResponse | undefined {
  if (!Array.isArray(updates)) return undefined;
  const getType = (assetId: CaipAssetType) => (assetId.includes('/slip44:') ? 'native' : 'erc20');
  const update = processAccountActivityBalanceUpdates(updates, accountId, getType);
  // `assetsBalance` is absent when every entry was skipped, which makes this undefined.
  return update.assetsBalance && update;
}

/** Skips an entry that cannot be used, and keeps the others. */
export function processAccountActivityBalanceUpdates(
  updates: readonly BalancePushEntry[],
  accountId: string,
  getAssetType: (assetId: CaipAssetType) => AssetInfo['type'],
): DataResponse {
  const balances: Record<CaipAssetType, { amount: string }> = {};
  const assetsInfo: Record<CaipAssetType, AssetInfo> = {};
  for (const update of updates) {
    const { type, unit, decimals } = update?.asset ?? {};
    const amount = readAmount(update?.postBalance?.amount);
    // The amount is compared with undefined so that a zero balance still counts as an update.
    if (!isCaipAssetType(type) || !isValidDecimals(decimals) || amount === undefined) continue;
    const assetId = safeNormalizeAssetId(type);
    const symbol = typeof unit === 'string' ? cleanLabel(unit) : '';
    // With 6 decimals, an amount of 1500000 becomes 1.5. If an asset occurs twice, the later entry
    // wins.
    balances[assetId] = { amount: fromTokenMinimalUnit(amount, decimals) };
    assetsInfo[assetId] = { type: getAssetType(assetId), symbol, name: symbol, decimals };
  }
  if (Object.keys(balances).length === 0) return { updateMode: 'merge' };
  return { updateMode: 'merge', assetsBalance: { [accountId]: balances }, assetsInfo };
}
