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

/** What one coin of an EVM chain is worth in the user's currency; nothing without a price. */
export const selectConversionRateByChainId = (state: RootState, chainId: string) =>
  selectRateOfChain(state, chainId)?.conversionRate ?? undefined;

export const selectUSDConversionRateByChainId = (state: RootState, chainId: string) =>
  selectRateOfChain(state, chainId)?.usdConversionRate ?? undefined;

export const selectConversionRate = (state: RootState) => selectConversionRateByChainId(state, selectEvmChainId(state));

/** Takes the symbol of a native coin, or "usd". 0 without a rate. */
export const selectConversionRateBySymbol = (state: RootState, symbol: string): number =>
  symbol.toLowerCase() === 'usd' ? selectDollarRate(state) : (selectCurrencyRates(state)[symbol]?.conversionRate ?? 0);

// Every price is fetched in both currencies, so any one of them tells the rate between the two.
const selectDollarRate = createSelector([selectCurrentCurrency, selectAssetsPrice], (currency, prices) => {
  if (currency === 'usd') return 1;
  const record = Object.values(prices).find(({ price, usdPrice }) => price > 0 && usdPrice);
  return record?.usdPrice ? record.price / record.usdPrice : 0;
});

function selectRateOfChain(state: RootState, chainId: string) {
  // Anyone may call the coin of another chain "ETH"; that does not make it worth ether. Test coins count on request.
  if (!(chainId in SPOT_PRICES_SUPPORT_INFO) && !isTestNet(chainId)) return undefined;
  const ticker = selectTickerByChainId(state, chainId);
  return ticker ? selectCurrencyRates(state)[ticker] : undefined;
}
