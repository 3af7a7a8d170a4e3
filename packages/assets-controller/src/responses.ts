import { type CaipAssetType, entriesOf, safeNormalizeAssetId } from '@nembra/primitives';
import { distinct } from './collections';
import type { DataResponse } from './types';

/** Returns the response with the normalised id of every asset. */
export function normalizeResponse(response: DataResponse): DataResponse {
  const { assetsBalance, assetsInfo, assetsPrice, detectedAssets, errors } = response;
  return {
    ...response,
    ...(assetsBalance && { assetsBalance: mapValues(assetsBalance, normalizeKeys) }),
    ...(assetsInfo && { assetsInfo: normalizeKeys(assetsInfo) }),
    ...(assetsPrice && { assetsPrice: normalizeKeys(assetsPrice) }),
    ...(detectedAssets && { detectedAssets: mapValues(detectedAssets, (ids) => ids.map(safeNormalizeAssetId)) }),
    ...(errors && { errors: { ...errors } }),
  };
}

/** Merges the responses into the target and returns it. */
export function mergeDataResponses(target: DataResponse, ...responses: DataResponse[]): DataResponse {
  for (const response of responses) {
    for (const [accountId, balances] of entriesOf(response.assetsBalance)) {
      target.assetsBalance ??= {};
      target.assetsBalance[accountId] = { ...target.assetsBalance[accountId], ...balances };
    }
    if (response.assetsInfo) target.assetsInfo = { ...target.assetsInfo, ...response.assetsInfo };
    if (response.assetsPrice) target.assetsPrice = { ...target.assetsPrice, ...response.assetsPrice };
    if (response.errors) target.errors = { ...target.errors, ...response.errors };
    if (response.unpricedAssets) target.unpricedAssets = [...(target.unpricedAssets ?? []), ...response.unpricedAssets];
    if (response.unreadPrices) target.unreadPrices = [...(target.unreadPrices ?? []), ...response.unreadPrices];
    if (response.unreadBalances) target.unreadBalances = joinLists(target.unreadBalances, response.unreadBalances);
    if (response.detectedAssets) target.detectedAssets = joinLists(target.detectedAssets, response.detectedAssets);
    if (response.completeChains) target.completeChains = joinLists(target.completeChains, response.completeChains);
    if (response.updateMode) target.updateMode = response.updateMode;
  }
  return target;
}

export function listAssetIds({ assetsBalance = {} }: DataResponse): CaipAssetType[] {
  return distinct(Object.values(assetsBalance).flatMap((balances) => Object.keys(balances) as CaipAssetType[]));
}

function joinLists<Item>(one: Record<string, Item[]> = {}, other: Record<string, Item[]>): Record<string, Item[]> {
  return { ...one, ...mapValues(other, (items, key) => distinct([...(one[key] ?? []), ...items])) };
}

function normalizeKeys<Value>(record: Record<CaipAssetType, Value>): Record<CaipAssetType, Value> {
  return Object.fromEntries(entriesOf(record).map(([assetId, value]) => [safeNormalizeAssetId(assetId), value]));
}

function mapValues<From, To>(record: Record<string, From>, map: (value: From, key: string) => To): Record<string, To> {
  return Object.fromEntries(entriesOf(record).map(([key, value]) => [key, map(value, key)]));
}
