/*
 * Looks up spot prices for tokens of one chain. Each address is paired with the asset id that the
 * request needs and the key under which the caller finds the price. A failed request gives an
 * empty record and not an exception, so a caller sees it just as it sees a missing price.
 */
import {
  formatAddressToAssetId,
  formatChainIdToCaip,
  isNonEvmChainId,
  isValidHexAddress,
  toChecksumAddress,
} from '@nembra/primitives';
import { apiClient } from '~/core/apiClient';

type MarketRecord = Record<string, unknown> & { price: number };
export type TokenPrices = Record<string, number | MarketRecord | undefined>;
type PriceOptions = { includeMarketData?: boolean };

/**
 * Returns the prices of tokens of one chain, by checksummed address or, for non-EVM chains, by asset id. Empty if
 * there are none.
 */
export async function fetchTokenExchangeRates(
  chainId: string,
  currency: string,
  { includeMarketData = false }: PriceOptions,
  ...addresses: string[]
): Promise<TokenPrices> {
  try {
    const isNonEvm = isNonEvmChainId(chainId);
    // On an EVM chain, one invalid address empties the result for the whole list.
    if (!isNonEvm && !addresses.every((address) => isValidHexAddress(address))) return {};
    const keyed = addresses.flatMap((address) => {
      const assetId = formatAddressToAssetId(address, formatChainIdToCaip(chainId));
      // An address without an asset id is left out, and the others are still priced.
      return assetId ? [{ assetId, key: isNonEvm ? assetId : toChecksumAddress(address) }] : [];
    });
    const assetIds = keyed.map(({ assetId }) => assetId);
    // Market data is requested in both cases, because the price is read from the full record. The
    // option only selects what is returned: the record, or its `price` alone.
    const prices = await apiClient.prices.fetchV3SpotPrices(assetIds, { currency, includeMarketData: true });
    const entries = keyed.flatMap(({ assetId, key }) => {
      const record = prices[assetId];
      return record ? [[key, includeMarketData ? record : record.price]] : [];
    });
    return Object.fromEntries(entries);
  } catch {
    return {};
  }
}

export async function getTokenExchangeRate({
  chainId,
  tokenAddress,
  currency,
  includeMarketData,
}: PriceOptions & { chainId: string; tokenAddress: string; currency: string }): Promise<TokenPrices[string]> {
  const prices = await fetchTokenExchangeRates(chainId, currency, { includeMarketData }, tokenAddress);
  const assetId = isNonEvmChainId(chainId) && formatAddressToAssetId(tokenAddress, chainId);
  if (assetId) return prices[assetId];
  // An invalid address gives undefined, as does a token without a price.
  return isValidHexAddress(tokenAddress) ? prices[toChecksumAddress(tokenAddress)] : undefined;
}
