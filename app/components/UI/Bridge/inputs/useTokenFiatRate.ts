import type { BridgeToken } from '@nembra/bridge-controller';
import { useSelector } from 'react-redux';
import { selectCurrencyRates } from '~/selectors/currencyRateController';
import { selectMultichainAssetsRates } from '~/selectors/multichain';
import { selectNetworkConfigurations } from '~/selectors/networkController';
import { selectTokenMarketData } from '~/selectors/tokenRatesController';
import { calcTokenFiatRate } from '~/util/swaps';
import { useBridgeExchangeRates } from './useBridgeExchangeRates';

/** The price of one whole token in the user's currency. */
export function useTokenFiatRate(token: BridgeToken | undefined): number | undefined {
  const evmMultiChainMarketData = useSelector(selectTokenMarketData);
  const networkConfigurationsByChainId = useSelector(selectNetworkConfigurations);
  const evmMultiChainCurrencyRates = useSelector(selectCurrencyRates);
  const nonEvmMultichainAssetRates = useSelector(selectMultichainAssetsRates);
  const known = calcTokenFiatRate({
    token,
    evmMultiChainMarketData,
    networkConfigurationsByChainId,
    evmMultiChainCurrencyRates,
    nonEvmMultichainAssetRates,
  } as Parameters<typeof calcTokenFiatRate>[0]);
  const asked = useBridgeExchangeRates({ token: known === undefined ? token : undefined });
  return known ?? asked;
}

/** Whether a selected token has no known price. False if no token is selected. */
export const hasMissingTokenFiatRate = (token: BridgeToken | undefined, rate: number | undefined): boolean =>
  token !== undefined && !(rate !== undefined && Number.isFinite(rate) && rate > 0);
