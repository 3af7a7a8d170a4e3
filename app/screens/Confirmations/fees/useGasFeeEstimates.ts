import { type FeeMarketEstimates, GasEstimateType } from '@nembra/gas-fee-controller';
import { GWEI_DECIMALS } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';

/** The network's latest gas estimates. The wallet keeps updating them while a transaction waits for its answer. */
export function useGasFeeEstimates(networkClientId: string | undefined): {
  gasFeeEstimates?: FeeMarketEstimates;
  baseFeeWei?: bigint;
} {
  const gasFeeEstimates = useSelector((state: RootState) => {
    const network = Object.values(selectEvmNetworkConfigurationsByChainId(state)).find(({ rpcEndpoints }) =>
      rpcEndpoints.some((endpoint) => endpoint.networkClientId === networkClientId),
    );
    const data = network && state.engine.backgroundState.GasFeeController?.gasFeeEstimatesByChainId[network.chainId];
    return data?.gasEstimateType === GasEstimateType.FeeMarket ? data.gasFeeEstimates : undefined;
  });
  const baseFee = gasFeeEstimates && new BigNumber(gasFeeEstimates.estimatedBaseFee).shiftedBy(GWEI_DECIMALS);
  return { gasFeeEstimates, baseFeeWei: baseFee?.isFinite() ? BigInt(baseFee.toFixed(0)) : undefined };
}
