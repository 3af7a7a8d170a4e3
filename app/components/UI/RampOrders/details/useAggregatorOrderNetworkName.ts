import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { getCaipChainIdFromCryptoCurrency } from '~/util/ramps';

type AggregatorOrder = { cryptoCurrency?: { network?: { shortName?: string; chainId?: string } } };

export function useAggregatorOrderNetworkName() {
  const configurations = useSelector(selectNetworkConfigurationsByCaipChainId);
  return useCallback(
    ({ cryptoCurrency }: AggregatorOrder): string | undefined => {
      const { shortName, chainId } = cryptoCurrency?.network ?? {};
      const caipChainId = getCaipChainIdFromCryptoCurrency({ network: { chainId } });
      return (caipChainId && configurations[caipChainId]?.name) || shortName;
    },
    [configurations],
  );
}
