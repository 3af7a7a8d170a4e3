import { toCurrencyRates } from '@nembra/asset-views';
import type { CurrencyRateControllerState } from '@nembra/assets-controller';
import { AssetShell, type Rates, readRates, type ShellOptions } from './AssetShell';

const name = 'CurrencyRateController';

/** The initial state. A rate of 0 means that there is none. */
export const defaultCurrencyRateState: CurrencyRateControllerState = {
  currentCurrency: 'usd',
  currencyRates: { ETH: { conversionDate: 0, conversionRate: 0, usdConversionRate: null } },
};

export class CurrencyRateController extends AssetShell<typeof name, CurrencyRateControllerState, Rates> {
  constructor(options: ShellOptions<typeof name>) {
    const derive = (rates: Rates) => ({
      currentCurrency: rates.selectedCurrency,
      currencyRates: { ...defaultCurrencyRateState.currencyRates, ...toCurrencyRates(rates) },
    });
    super({ name, empty: defaultCurrencyRateState, read: readRates, derive }, options);
    options.messenger.subscribe('NetworkController:stateChange', () => this.follow());
  }

  setCurrentCurrency(currency: string): void {
    this.messenger.call('AssetsController:setSelectedCurrency', currency);
  }
}
