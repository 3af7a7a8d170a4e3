import type { Hex } from '@nembra/primitives';
import { generateEIP7702BatchTransaction } from '../eip7702/batchData';
import type { GetSimulationConfig } from '../simulation/simulateTransactions';
import {
  type AtomicBatchSupport,
  type GasBatchEstimate,
  type NestedTransaction,
  TransactionEnvelopeType,
} from '../types';
import { projectLogger } from '../utils/log';
import { getChainId, type NetworkRequest } from '../utils/network';
import { estimateGas, simulateGasBatch } from './estimateGas';

/** Estimates calls as the one transaction that they would be, or each by itself where they cannot be one. */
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
  const [support] = await isAtomicBatchSupported({ address: from, chainIds: [chainId] }).catch((error) => {
    projectLogger('Estimating a batch call by call', error);
    return [];
  });

  if (support && (support.isSupported || support.upgradeContractAddress)) {
    const { upgradeContractAddress } = support;
    const needsUpgrade = !support.isSupported && upgradeContractAddress;
    const { estimatedGas, simulationFails } = await estimateGas({
      ...network,
      getSimulationConfig,
      isSimulationEnabled,
      txParams: {
        from,
        ...generateEIP7702BatchTransaction(from, transactions),
        ...(needsUpgrade && {
          authorizationList: [{ address: upgradeContractAddress }],
          type: TransactionEnvelopeType.setCode,
        }),
      },
    });
    if (simulationFails) throw new Error(`Cannot estimate the gas of the batch: ${simulationFails.reason}`);
    return { gasLimits: [Number(estimatedGas)], totalGasLimit: Number(estimatedGas) };
  }

  const { gasLimits, totalGasLimit } = await simulateGasBatch({
    chainId,
    from,
    getSimulationConfig,
    transactions: transactions.map((params) => ({ params })),
  });
  return { gasLimits: gasLimits.map(Number), totalGasLimit: Number(totalGasLimit) };
}
