/*
 * Builds the views for accounts and assets outside the EVM chains, keyed by account id or by asset
 * id. Balances and asset lists take their accounts from `listHolders`, while metadata and rates go
 * through all assets and skip the EVM ones. `listMultichainAssets` joins these views again by
 * asset id.
 */
import { entriesOf, keysOf } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { HoldingFields } from './evmHoldings';
import { isEvmAssetId, listHolders } from './locateAsset';
import { PERIODS } from './periods';
import type {
  AssetFields,
  AssetIdsByAccount,
  MultichainAssetsMetadata,
  MultichainBalances,
  MultichainConversionRates,
} from './types';

type ListFields = HoldingFields & AssetFields<'assetPreferences'>;

export function toMultichainBalances(source: HoldingFields): MultichainBalances {
  return Object.fromEntries(
    listHolders(source, 'other').map(({ account }) => {
      // Only recorded balances appear here; a manually added asset without one is found in the
      // account's asset list alone.
      const balances = entriesOf(source.assetsBalance[account.id]).map(([assetId, { amount }]) => [
        assetId,
        { amount, unit: source.assetsInfo[assetId]?.symbol ?? '' },
      ]);
      return [account.id, Object.fromEntries(balances)];
    }),
  );
}

/** The assets of each account, manually added ones included and hidden ones left out. */
export function toMultichainAccountsAssets(source: ListFields): AssetIdsByAccount {
  return listAssetIds(source, { hidden: false });
}

export function toMultichainIgnoredAssets(source: ListFields): AssetIdsByAccount {
  return listAssetIds(source, { hidden: true });
}

export function toMultichainAssetsMetadata({ assetsInfo }: AssetFields<'assetsInfo'>): MultichainAssetsMetadata {
  const metadata: MultichainAssetsMetadata = {};
  for (const [assetId, { name, symbol, decimals, image }] of entriesOf(assetsInfo)) {
    if (isEvmAssetId(assetId)) continue;
    // `listMultichainAssets` reads the decimals from the first unit.
    const units = [{ name, symbol, decimals }];
    metadata[assetId] = { name, symbol, fungible: true, units, ...(image && { iconUrl: image }) };
  }
  return metadata;
}

export function toMultichainConversionRates(source: AssetFields<'assetsPrice'>): MultichainConversionRates {
  const rates: MultichainConversionRates = {};
  for (const assetId of keysOf(source.assetsPrice)) {
    const price = isEvmAssetId(assetId) ? undefined : source.assetsPrice[assetId];
    if (!price) continue;
    // Changes that aren't numbers are left out instead of set to 0, so that `lookBack` can tell
    // unknown from unchanged. A 1d change of 2.5 becomes `P1D: 2.5`.
    const changes = Object.values(PERIODS).flatMap(({ field, duration }) =>
      typeof price[field] === 'number' ? [[duration, price[field]]] : [],
    );
    // `toFixed` writes small prices without an exponent: 1e-7 becomes '0.0000001'.
    rates[assetId] = {
      rate: new BigNumber(price.price).toFixed(),
      conversionTime: price.lastUpdated,
      marketData: { pricePercentChange: Object.fromEntries(changes) },
    };
  }
  return rates;
}

/**
 * An asset without a preference counts as visible, so each asset id of an account lands in exactly
 * one of the two lists.
 */
function listAssetIds(source: ListFields, { hidden }: { hidden: boolean }): AssetIdsByAccount {
  return Object.fromEntries(
    listHolders(source, 'other').map(({ account, assetIds }) => [
      account.id,
      assetIds.filter((assetId) => Boolean(source.assetPreferences[assetId]?.hidden) === hidden),
    ]),
  );
}
