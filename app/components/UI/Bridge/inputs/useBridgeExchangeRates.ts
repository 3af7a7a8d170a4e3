import type { BridgeToken } from '@nembra/bridge-controller';
import { skipToken, useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { MINUTE } from '~/constants/time';
import { getTokenExchangeRate } from '~/core/Swaps';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

/** Loads the price of a token that the user does not hold, because the wallet only tracks held tokens. */
export function useBridgeExchangeRates({
  token,
  currencyOverride,
}: {
  token: BridgeToken | undefined;
  currencyOverride?: string;
}): number | undefined {
  const ownCurrency = useSelector(selectCurrentCurrency);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const currency = currencyOverride ?? ownCurrency;
  const { address: tokenAddress, chainId } = token ?? {};
  const { data } = useQuery({
    queryKey: ['bridge-exchange-rate', chainId, tokenAddress, currency],
    queryFn:
      mayAsk && chainId && tokenAddress
        ? async () => (await getTokenExchangeRate({ chainId, tokenAddress, currency })) ?? null
        : skipToken,
    staleTime: MINUTE,
  });
  return typeof data === 'number' ? data : undefined;
}
