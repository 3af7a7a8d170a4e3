import { GasEstimateType, type GasFeeData } from '@nembra/gas-fee-controller';
import type { Hex } from '@nembra/primitives';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { useSendContext } from '../SendContext';
import { useSendNetworkClientId } from './useSendNetworkClientId';

type UsualFees = { gasFeeEstimates?: GasFeeData['gasFeeEstimates']; priceGwei?: string };

/** The gas estimates of the send's network, and the highest price of a unit of gas at its normal speed. */
export function useGasFeeEstimatesForSend(): UsualFees {
  const { chainId } = useSendContext();
  return useUsualFees(chainId, useSendNetworkClientId());
}

export function useUsualFees(chainId: Hex | undefined, networkClientId: string | undefined): UsualFees {
  useEffect(() => {
    if (!networkClientId) return;
    // The wallet itself only requests estimates once there is a transaction.
    EngineHolder.context.GasFeeController.fetchGasFeeEstimates({ networkClientId }).catch((error) =>
      AppLogger.log('The network fee could not be estimated', error),
    );
  }, [networkClientId]);
  const data = useSelector(
    (state: RootState) => chainId && state.engine.backgroundState.GasFeeController?.gasFeeEstimatesByChainId[chainId],
  );
  return data ? { gasFeeEstimates: data.gasFeeEstimates, priceGwei: getUsualPriceGwei(data) } : {};
}

function getUsualPriceGwei({ gasEstimateType, gasFeeEstimates }: GasFeeData): string {
  if (gasEstimateType === GasEstimateType.FeeMarket) return gasFeeEstimates.medium.suggestedMaxFeePerGas;
  return gasEstimateType === GasEstimateType.Legacy ? gasFeeEstimates.medium : gasFeeEstimates.gasPrice;
}
