import { type MultichainConversionRates, toMultichainConversionRates } from '@nembra/asset-views';
import type { AssetsControllerState } from '@nembra/assets-controller';
import { AssetShell, type ShellOptions } from './AssetShell';
import type { ShellMessenger } from './types';

export type MultichainAssetsRatesControllerState = { conversionRates: MultichainConversionRates };

type Prices = Pick<AssetsControllerState, 'assetsPrice'>;

export const getDefaultMultichainAssetsRatesControllerState = (): MultichainAssetsRatesControllerState => ({
  conversionRates: {},
});

const name = 'MultichainAssetsRatesController';

export class MultichainAssetsRatesController extends AssetShell<
  typeof name,
  MultichainAssetsRatesControllerState,
  Prices
> {
  constructor(options: ShellOptions<typeof name>) {
    const read = (messenger: ShellMessenger<string>) => ({
      assetsPrice: messenger.call('AssetsController:getState').assetsPrice,
    });
    const derive = (prices: Prices) => ({ conversionRates: toMultichainConversionRates(prices) });
    super({ name, empty: getDefaultMultichainAssetsRatesControllerState(), read, derive }, options);
  }
}
