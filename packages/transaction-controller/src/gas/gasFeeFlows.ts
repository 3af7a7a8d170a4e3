import type { FeeMarketLevel, GasFeeData } from '@nembra/gas-fee-controller';
import { GasEstimateType } from '@nembra/gas-fee-controller';
import type { Hex } from '@nembra/primitives';
import type { TransactionControllerMessenger } from '../messenger';
import { type GasFeeEstimates, GasFeeEstimateType, type TransactionMeta } from '../types';
import { gweiDecimalToWeiHex } from './units';

export type GasFeeFlowRequest = {
  gasFeeControllerData: GasFeeData;
  messenger: TransactionControllerMessenger;
  transactionMeta: TransactionMeta;
};

/** Turns the estimates of a network into the fees of one transaction. */
export type GasFeeFlow = {
  matchesTransaction(request: Omit<GasFeeFlowRequest, 'gasFeeControllerData'>): boolean;
  getGasFees(request: GasFeeFlowRequest): Promise<{ estimates: GasFeeEstimates }>;
};

/** The default flow, which uses the network's own fee estimates. */
export class DefaultGasFeeFlow implements GasFeeFlow {
  matchesTransaction(): boolean {
    return true;
  }

  async getGasFees({ gasFeeControllerData }: GasFeeFlowRequest): Promise<{ estimates: GasFeeEstimates }> {
    return { estimates: toGasFeeEstimates(gasFeeControllerData) };
  }
}

/** The first flow that matches the record's chain. The default flow is last and matches every chain. */
export function getGasFeeFlow(
  transactionMeta: TransactionMeta,
  gasFeeFlows: GasFeeFlow[],
  messenger: TransactionControllerMessenger,
): GasFeeFlow {
  const flow = gasFeeFlows.find((candidate) => candidate.matchesTransaction({ transactionMeta, messenger }));
  if (!flow) throw new Error(`No gas fee flow serves the chain ${transactionMeta.chainId}`);
  return flow;
}

function toGasFeeEstimates(data: GasFeeData): GasFeeEstimates {
  switch (data.gasEstimateType) {
    case GasEstimateType.FeeMarket: {
      const { low, medium, high } = data.gasFeeEstimates;
      return { type: GasFeeEstimateType.FeeMarket, low: toFees(low), medium: toFees(medium), high: toFees(high) };
    }
    case GasEstimateType.Legacy: {
      const { low, medium, high } = data.gasFeeEstimates;
      const [lowHex, mediumHex, highHex] = [low, medium, high].map(gweiDecimalToWeiHex) as [Hex, Hex, Hex];
      return { type: GasFeeEstimateType.Legacy, low: lowHex, medium: mediumHex, high: highHex };
    }
    case GasEstimateType.GasPrice:
      return { type: GasFeeEstimateType.GasPrice, gasPrice: gweiDecimalToWeiHex(data.gasFeeEstimates.gasPrice) };
    default:
      throw new Error('The network has no gas fee estimates');
  }
}

function toFees({ suggestedMaxFeePerGas, suggestedMaxPriorityFeePerGas }: FeeMarketLevel) {
  return {
    maxFeePerGas: gweiDecimalToWeiHex(suggestedMaxFeePerGas),
    maxPriorityFeePerGas: gweiDecimalToWeiHex(suggestedMaxPriorityFeePerGas),
  };
}
