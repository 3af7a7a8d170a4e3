import {
  type CaipAssetType,
  formatAddressToAssetId,
  getNativeAssetForChainId,
  KnownCaipNamespace,
} from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { AssetExchangeRate, ValuedAmount } from './types';

export type Figure = string | number | BigNumber;

/** Always without an exponent: the readers of these strings accept only digits. */
export const toText = (value: BigNumber): string => value.toFixed();

export const isGiven = <Value>(value: Value | null | undefined): value is Value =>
  value !== undefined && value !== null && value !== '';

/** Converts a raw amount into whole tokens. */
export function calcNormalizedTokenAmount(amount: Figure, decimals: number | null): BigNumber;
export function calcNormalizedTokenAmount(
  amount: Figure | undefined,
  decimals: number | null | undefined,
): BigNumber | undefined;
export function calcNormalizedTokenAmount(
  amount: Figure | undefined,
  decimals: number | null | undefined,
): BigNumber | undefined {
  return isGiven(amount) && decimals !== undefined ? new BigNumber(amount).shiftedBy(-(decimals ?? 0)) : undefined;
}

/** Converts whole tokens into a raw amount; undefined if the input is not a number, such as a lone point. */
export function calcAtomicTokenAmount(
  amount: Figure | undefined,
  decimals: number | null | undefined,
): string | undefined {
  return isGiven(amount) && !Number.isNaN(Number(amount)) && decimals !== undefined
    ? toText(new BigNumber(amount).shiftedBy(decimals ?? 0))
    : undefined;
}

export function formatEtaInMinutes(seconds: number): string {
  return seconds < 60 ? '< 1' : String(Math.round(seconds / 60));
}

export function assetIdsMatch(left: string | undefined, right: string | undefined): boolean {
  if (!left || !right) return false;
  const areEvm = [left, right].every((assetId) => assetId.startsWith(`${KnownCaipNamespace.Eip155}:`));
  return left === right || (areEvm && left.toLowerCase() === right.toLowerCase());
}

const RAW_SUMS = ['amount', 'normalizedAmount', 'minAmount', 'minAmountNormalized'] as const;
const WORTH_SUMS = ['valueInCurrency', 'usd', 'minAmountValueInCurrency', 'minAmountUsd'] as const;

type Amounts = ValuedAmount | undefined | null;
/** Adds up the values; adds the amounts too if all are of the same asset. */
export function sumAmounts(...lists: (Amounts | Amounts[] | Amounts[][])[]): ValuedAmount | undefined {
  const entries = (lists.flat(2) as Amounts[]).filter(isGiven);
  if (entries.length === 0) return undefined;
  const isOneAsset = entries.every(({ asset }) => assetIdsMatch(asset?.assetId, entries[0]?.asset?.assetId));
  const sum: ValuedAmount = {};
  for (const entry of entries) {
    if (isOneAsset && entry.asset) sum.asset = entry.asset;
    for (const key of isOneAsset ? [...RAW_SUMS, ...WORTH_SUMS] : WORTH_SUMS) {
      const value = entry[key];
      if (isGiven(value)) sum[key] = toText(new BigNumber(value).plus(sum[key] ?? 0));
    }
  }
  return sum;
}

/** The asset at an address, followed by the chain's coin, which pays the fees. */
export function getAssetIdsForToken(address: string, chainId: string | number): CaipAssetType[] {
  const assetId = formatAddressToAssetId(address, chainId);
  if (!assetId) return [];
  try {
    return [...new Set([assetId, getNativeAssetForChainId(chainId).assetId])];
  } catch {
    return [assetId];
  }
}

/** Prices by asset and currency, in the format of `assetExchangeRates`. */
export function toExchangeRates(
  currency: string,
  prices: Record<string, Record<string, string> | undefined>,
): Record<string, AssetExchangeRate> {
  return Object.fromEntries(
    Object.entries(prices).flatMap(([assetId, price]) =>
      price ? [[assetId, { exchangeRate: price[currency], usdExchangeRate: price.usd }]] : [],
    ),
  );
}
