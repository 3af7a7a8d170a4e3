/*
 * Serves token market data at several widths: everything, one chain, the current chain or a single
 * token. The narrower selectors read from the full map, and the price-only ones reshape it for
 * consumers that need no other fields.
 */
import type { MarketDataByChain } from '@nembra/asset-views';
import type { Hex } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { getTokenRatesControllerMarketData } from './assets/views';
import { createDeepEqualSelector } from './createDeepEqualSelector';
import { selectEvmChainId } from './networkController';

/**
 * Shared and frozen, so a chain without rates gives the same object each time.
 */
const NO_RATES: MarketDataByChain[Hex] = Object.freeze({});

/** Prices in units of each chain's native coin, by chain and checksummed address. */
export const selectTokenMarketData = getTokenRatesControllerMarketData;

export const selectContractExchangeRatesByChainId = (state: RootState, chainId: Hex) =>
  selectTokenMarketData(state)[chainId] ?? NO_RATES;

export const selectContractExchangeRates = (state: RootState) =>
  selectContractExchangeRatesByChainId(state, selectEvmChainId(state));

export const selectPricePercentChange1d = (state: RootState, chainId: Hex, tokenAddress: Hex) =>
  selectTokenMarketData(state)[chainId]?.[tokenAddress]?.pricePercentChange1d;

/**
 * Depends on the price and address alone, so changes to other market data keep the previous
 * result. A missing or zero price gives an empty object.
 */
export const selectSingleTokenPriceMarketData = createSelector(
  [
    (state: RootState, chainId: Hex, tokenAddress: Hex) => selectTokenMarketData(state)[chainId]?.[tokenAddress]?.price,
    (_state: RootState, _chainId: Hex, tokenAddress: Hex) => tokenAddress,
  ],
  (price, tokenAddress): Record<Hex, { price: number }> => (price ? { [tokenAddress]: { price } } : {}),
);

/**
 * Keeps the nesting by chain and address but strips each record to its price: { price: 0.5,
 * pricePercentChange1d: 2 } becomes { price: 0.5 }.
 */
export const selectTokenMarketPriceData = createDeepEqualSelector(
  [selectTokenMarketData],
  (marketData): Record<Hex, Record<Hex, { price: number }>> =>
    Object.fromEntries(
      Object.entries(marketData).map(([chainId, records]) => [
        chainId,
        Object.fromEntries(Object.entries(records).map(([address, { price }]) => [address, { price }])),
      ]),
    ),
);
