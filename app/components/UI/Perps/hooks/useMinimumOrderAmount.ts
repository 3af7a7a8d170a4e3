/*
 * Gives a market's own minimum where its rules state one, and otherwise the default amount of the
 * selected network. The default is therefore also returned while the rules load or after they
 * failed.
 */
import { TRADING_DEFAULTS } from '@nembra/perps-controller';
import { useSelector } from 'react-redux';
import { selectPerpsNetwork } from '~/selectors/perpsController';
import { usePerpsMarketData } from './usePerpsMarketData';

/** The smallest order in this market, in dollars. */
export function useMinimumOrderAmount({ asset }: { asset: string }): {
  minimumOrderAmount: number;
  isLoading: boolean;
  error: unknown;
} {
  const { marketData, isLoading, error } = usePerpsMarketData({ asset });
  const network = useSelector(selectPerpsNetwork);
  return { minimumOrderAmount: marketData?.minimumOrderSize ?? TRADING_DEFAULTS.amount[network], isLoading, error };
}
