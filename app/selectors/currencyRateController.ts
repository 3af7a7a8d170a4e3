import { SPOT_PRICES_SUPPORT_INFO } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { isTestNet } from '~/util/networks';
import { selectAssetsPrice } from './assets/assetsState';
import { getCurrencyRateControllerCurrencyRates, getCurrencyRateControllerCurrentCurrency } from './assets/views';
import { selectEvmChainId, selectTickerByChainId } from './networkController';

/** The user's currency, in lower case. */
export const selectCurrentCurrency = getCurrencyRateControllerCurrentCurrency;
export const selectCurrencyRates = getCurrencyRateControllerCurrencyRates;

/** The price of an EVM chain's native coin in the user's currency; undefined without a price. */
export const selectConversionRateByChainId = (state: RootState, chainId: string) =>
  selectRateOfChain(state, chainId)?.conversionRate ?? undefined;

export const selectUSDConversionRateByChainId = (state: RootState, chainId: string) =>
  selectRateOfChain(state, chainId)?.usdConversionRate ?? undefined;

export const selectConversionRate = (state: RootState) => selectConversionRateByChainId(state, selectEvmChainId(state));

/** The rate for the symbol of a native coin, or for "usd". 0 if there is none. */
export const selectConversionRateBySymbol = (state: RootState, symbol: string): number =>
  symbol.toLowerCase() === 'usd' ? selectDollarRate(state) : (selectCurrencyRates(state)[symbol]?.conversionRate ?? 0);

// Every price is fetched in both currencies, so any of them gives the rate between the two.
const selectDollarRate = createSelector([selectCurrentCurrency, selectAssetsPrice], (currency, prices) => {
  if (currency === 'usd') return 1;
  const record = Object.values(prices).find(({ price, usdPrice }) => price > 0 && usdPrice);
  return record?.usdPrice ? record.price / record.usdPrice : 0;
});

function selectRateOfChain(state: RootState, chainId: string) {
  // Do not price coins of unknown chains by symbol: any chain can call its coin "ETH". Test coins have a price only if
  // the user wants it.
  if (!(chainId in SPOT_PRICES_SUPPORT_INFO) && !isTestNet(chainId)) return undefined;
  const ticker = selectTickerByChainId(state, chainId);
  return ticker ? selectCurrencyRates(state)[ticker] : undefined;
}
