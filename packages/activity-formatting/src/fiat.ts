import { isSameHex, safeToChecksumAddress } from '@nembra/primitives';
import { getHumanReadableTokenAmount } from './amounts';
import { isNativeAssetId } from './knownTokens';
import type { ActivityFee, ActivityTokenAmount } from './types';

/** The known prices of one chain. */
export type ChainRates = {
  /** The price of the chain's coin in the user's currency. */
  conversionRate?: number;
  /** The token prices in the chain's coin, by address. */
  marketData?: Readonly<Record<string, { price?: number | null } | undefined>>;
};

const RESOURCE_SYMBOLS = ['BANDWIDTH', 'ENERGY'];

/** The present value in the user's currency; undefined without an amount or a price, and for an unlimited approval. */
export function tokenToFiatNumber(
  token: Omit<ActivityTokenAmount, 'direction'> | undefined,
  { conversionRate, marketData }: ChainRates,
): number | undefined {
  const amount = Number(getHumanReadableTokenAmount(token));
  if (!token || token.isUnlimitedApproval || !(amount > 0) || !conversionRate) return undefined;
  // Find the price by the contract and not by the symbol, which any worthless token can copy.
  const price = isNativeAssetId(token.assetId) ? 1 : getMarketPrice(marketData, getActivityTokenAddress(token));
  return price ? amount * conversionRate * price : undefined;
}

export function feeToFiatNumber(fee: ActivityFee, rates: ChainRates): number | undefined {
  if (fee.type === 'gasToken') return tokenToFiatNumber(fee, rates);
  const amount = feeToTokenAmount(fee);
  return amount && rates.conversionRate && !isResourceFee(fee) ? Number(amount) * rates.conversionRate : undefined;
}

/** The fee in whole units; undefined for a zero fee. */
export function feeToTokenAmount(fee: ActivityFee): string | undefined {
  const amount = getHumanReadableTokenAmount(fee);
  return Number(amount) > 0 ? amount : undefined;
}

/** Whether a fee was paid with a resource such as energy: neither in the chain's coin nor in a chosen gas token. */
export function isResourceFee({ type, symbol = '', assetId }: ActivityFee): boolean {
  if (type === 'gasToken') return false;
  return RESOURCE_SYMBOLS.includes(symbol.toUpperCase()) || (assetId !== undefined && !isNativeAssetId(assetId));
}

export function getMarketPrice(marketData: ChainRates['marketData'], address: string | undefined): number | undefined {
  if (!marketData || !address) return undefined;
  const exact = marketData[safeToChecksumAddress(address) ?? address]?.price;
  return exact ?? Object.entries(marketData).find(([key]) => isSameHex(key, address))?.[1]?.price ?? undefined;
}

/** The contract address of a token; undefined for a chain's coin. */
export function getActivityTokenAddress({ assetId }: Pick<ActivityTokenAmount, 'assetId'>): string | undefined {
  return isNativeAssetId(assetId) ? undefined : assetId?.split('/')[1]?.split(':')[1];
}
