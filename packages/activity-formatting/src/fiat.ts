import { isSameHex, safeToChecksumAddress } from '@nembra/primitives';
import { getHumanReadableTokenAmount } from './amounts';
import { isNativeAssetId } from './knownTokens';
import type { ActivityFee, ActivityTokenAmount } from './types';

/** What is known of the prices on one chain. */
export type ChainRates = {
  /** One of its coins in the user's currency. */
  conversionRate?: number;
  /** Its tokens in its coin, by address. */
  marketData?: Readonly<Record<string, { price?: number | null } | undefined>>;
};

const RESOURCE_SYMBOLS = ['BANDWIDTH', 'ENERGY'];

/** In the user's currency, at today's price. Nothing without an amount or a price, and for an approval without a limit. */
export function tokenToFiatNumber(
  token: Omit<ActivityTokenAmount, 'direction'> | undefined,
  { conversionRate, marketData }: ChainRates,
): number | undefined {
  const amount = Number(getHumanReadableTokenAmount(token));
  if (!token || token.isUnlimitedApproval || !(amount > 0) || !conversionRate) return undefined;
  // Only the contract tells a token's price: anybody can give a worthless one a famous symbol.
  const price = isNativeAssetId(token.assetId) ? 1 : getMarketPrice(marketData, getActivityTokenAddress(token));
  return price ? amount * conversionRate * price : undefined;
}

export function feeToFiatNumber(fee: ActivityFee, rates: ChainRates): number | undefined {
  if (fee.type === 'gasToken') return tokenToFiatNumber(fee, rates);
  const amount = feeToTokenAmount(fee);
  return amount && rates.conversionRate && !isResourceFee(fee) ? Number(amount) * rates.conversionRate : undefined;
}

/** In whole units; nothing for a fee of nothing. */
export function feeToTokenAmount(fee: ActivityFee): string | undefined {
  const amount = getHumanReadableTokenAmount(fee);
  return Number(amount) > 0 ? amount : undefined;
}

/** A fee that is paid neither in the chain's coin nor in a token that the user chose for it. */
export function isResourceFee({ type, symbol = '', assetId }: ActivityFee): boolean {
  if (type === 'gasToken') return false;
  return RESOURCE_SYMBOLS.includes(symbol.toUpperCase()) || (assetId !== undefined && !isNativeAssetId(assetId));
}

export function getMarketPrice(marketData: ChainRates['marketData'], address: string | undefined): number | undefined {
  if (!marketData || !address) return undefined;
  const exact = marketData[safeToChecksumAddress(address) ?? address]?.price;
  return exact ?? Object.entries(marketData).find(([key]) => isSameHex(key, address))?.[1]?.price ?? undefined;
}

/** The contract of a token; nothing for a chain's coin. */
export function getActivityTokenAddress({ assetId }: Pick<ActivityTokenAmount, 'assetId'>): string | undefined {
  return isNativeAssetId(assetId) ? undefined : assetId?.split('/')[1]?.split(':')[1];
}
