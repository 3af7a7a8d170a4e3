import type { FeeMarketEstimates } from '@nembra/gas-fee-controller';
import { useEffect } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { useGasFeeEstimates } from '~/screens/Confirmations';
import { AppLogger } from '~/util/logger';
import { useSendNetworkClientId } from './useSendNetworkClientId';

/** The fee market of the send's network. */
export function useGasFeeEstimatesForSend(): { gasFeeEstimates?: FeeMarketEstimates } {
  const networkClientId = useSendNetworkClientId();
  useEffect(() => {
    if (!networkClientId) return;
    // By itself the wallet asks only once there is a transaction.
    EngineHolder.context.GasFeeController.fetchGasFeeEstimates({ networkClientId }).catch((error) =>
      AppLogger.log('The network fee could not be estimated', error),
    );
  }, [networkClientId]);
  const { gasFeeEstimates } = useGasFeeEstimates(networkClientId);
  return { gasFeeEstimates };
}
