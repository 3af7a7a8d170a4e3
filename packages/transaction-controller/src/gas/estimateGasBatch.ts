import type { Hex } from '@nembra/primitives';
import { generateEIP7702BatchTransaction } from '../eip7702/batchData';
import { doesAccountSupportEIP7702 } from '../eip7702/delegation';
import type { GetSimulationConfig } from '../simulation/simulateTransactions';
import {
  type AtomicBatchSupport,
  type GasBatchEstimate,
  type NestedTransaction,
  TransactionEnvelopeType,
  type TransactionParams,
} from '../types';
import { projectLogger } from '../utils/log';
import { getChainId, type NetworkRequest } from '../utils/network';
import { estimateGas, simulateGasBatch } from './estimateGas';

/** Estimates calls as one atomic transaction, or each alone where that is not supported. */
export async function estimateGasBatch({
  from,
  getSimulationConfig,
  isAtomicBatchSupported,
  isSimulationEnabled,
  transactions,
  ...network
}: NetworkRequest & {
  from: Hex;
  getSimulationConfig: GetSimulationConfig;
  isAtomicBatchSupported: (request: { address: Hex; chainIds: Hex[] }) => Promise<AtomicBatchSupport[]>;
  isSimulationEnabled: boolean;
  transactions: NestedTransaction[];
}): Promise<GasBatchEstimate> {
  const chainId = getChainId(network);
  // The calls of other accounts are sent one by one, even if such an account is upgraded.
  const [support] = doesAccountSupportEIP7702(network.messenger, from)
    ? await isAtomicBatchSupported({ address: from, chainIds: [chainId] }).catch((error) => {
        projectLogger('Estimating a batch call by call', error);
        return [];
      })
    : [];

  const estimateEach = async (all: TransactionParams[]): Promise<GasBatchEstimate> => {
    const estimates = await Promise.all(
      all.map((txParams) => estimateGas({ ...network, getSimulationConfig, isSimulationEnabled, txParams })),
    );
    const gasLimits = estimates.map(({ estimatedGas, simulationFails }, index) => {
      if (!simulationFails) return Number(estimatedGas);
      // A call that depends on an earlier one fails when it is estimated alone.
      const ownLimit = index > 0 && all[index]?.gas;
      if (!ownLimit) throw cannotEstimate(simulationFails.reason);
      return Number(ownLimit);
    });
    return { gasLimits, totalGasLimit: gasLimits.reduce((sum, gasLimit) => sum + gasLimit, 0) };
  };

  if (support && (support.isSupported || support.upgradeContractAddress)) {
    const { upgradeContractAddress } = support;
    const needsUpgrade = !support.isSupported && upgradeContractAddress;
    return estimateEach([
      {
        from,
        ...generateEIP7702BatchTransaction(from, transactions),
        ...(needsUpgrade && {
          authorizationList: [{ address: upgradeContractAddress }],
          type: TransactionEnvelopeType.setCode,
        }),
      },
    ]);
  }
  if (!isSimulationEnabled) {
    return estimateEach(transactions.map(({ to, data, value, gas }) => ({ from, to, data, value, gas })));
  }

  const { failure, gasLimits, totalGasLimit } = await simulateGasBatch({
    chainId,
    from,
    getSimulationConfig,
    transactions: transactions.map((params) => ({ params })),
  });
  if (failure) throw cannotEstimate(failure);
  return { gasLimits: gasLimits.map(Number), totalGasLimit: Number(totalGasLimit) };
}

const cannotEstimate = (reason: string | undefined) => new Error(`Cannot estimate the gas of the batch: ${reason}`);
