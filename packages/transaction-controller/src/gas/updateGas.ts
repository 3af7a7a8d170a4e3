import { CHAIN_IDS, type Hex, type Json, toHex } from '@nembra/primitives';
import type { TransactionControllerMessenger } from '../messenger';
import { isTokenTransfer } from '../payments';
import type { GetSimulationConfig } from '../simulation/simulateTransactions';
import { TransactionEnvelopeType, type TransactionMeta } from '../types';
import { getGasEstimateBuffer } from '../utils/flags';
import { projectLogger } from '../utils/log';
import { getCode } from '../utils/network';
import { parseStandardTokenTransactionData } from '../utils/tokenData';
import { FIXED_GAS, MAX_GAS_BLOCK_PERCENT } from './constants';
import { estimateGas } from './estimateGas';

export type UpdateGasRequest = {
  isCustomNetwork: boolean;
  isSimulationEnabled: boolean;
  getSimulationConfig: GetSimulationConfig;
  messenger: TransactionControllerMessenger;
  /** Changed in place. */
  txMeta: TransactionMeta;
};

type ChosenGas = [
  gas: Hex,
  simulationFails: TransactionMeta['simulationFails'],
  gasLimitNoBuffer: Hex,
  gasRevert: Json | undefined,
];

/** Sets the gas limit of a transaction and records how it was chosen. */
export async function updateGas(request: UpdateGasRequest): Promise<void> {
  const { txMeta } = request;
  const initialGas = txMeta.txParams.gas;
  const [gas, simulationFails, gasLimitNoBuffer, gasRevert] = await getGas(request);

  txMeta.txParams.gas = gas;
  txMeta.gasLimitNoBuffer = gasLimitNoBuffer;
  if (simulationFails) txMeta.simulationFails = simulationFails;
  else delete txMeta.simulationFails;
  if (gasRevert) txMeta.revert = { ...txMeta.revert, gas: gasRevert };
  if (!initialGas) txMeta.originalGasEstimate = gas;
  txMeta.defaultGasEstimates = { ...txMeta.defaultGasEstimates, gas };
}

export async function getGas(request: UpdateGasRequest): Promise<ChosenGas> {
  const { txMeta, messenger, isCustomNetwork, isSimulationEnabled, getSimulationConfig } = request;
  const { txParams, networkClientId, chainId, disableGasBuffer } = txMeta;
  if (txParams.gas) {
    projectLogger('Using value from request', txParams.gas);
    return [txParams.gas, undefined, txParams.gas, undefined];
  }
  if (await requiresFixedGas(request)) {
    projectLogger('Using fixed value', FIXED_GAS);
    return [FIXED_GAS, undefined, FIXED_GAS, undefined];
  }

  const { estimatedGas, blockGasLimit, simulationFails, gasRevert, isUpgradeWithData } = await estimateGas({
    isSimulationEnabled,
    getSimulationConfig,
    messenger,
    networkClientId,
    txParams,
  });
  projectLogger('Original estimated gas', estimatedGas);
  if (simulationFails || disableGasBuffer) {
    projectLogger(
      simulationFails ? 'Using original fallback estimate as simulation failed' : 'Gas buffer disabled',
      simulationFails,
    );
    return [estimatedGas, simulationFails, estimatedGas, gasRevert];
  }

  // A plain transfer runs no code, so its gas cannot vary; and an unused buffer would be left over when everything is
  // sent.
  if (BigInt(estimatedGas) === BigInt(FIXED_GAS)) {
    projectLogger('Using fixed value', FIXED_GAS);
    return [FIXED_GAS, undefined, FIXED_GAS, undefined];
  }

  const multiplier = getGasEstimateBuffer({ messenger, chainId, isCustomRPC: isCustomNetwork, isUpgradeWithData });
  projectLogger('Buffer', multiplier);
  const bufferedGas = addGasBuffer(estimatedGas, blockGasLimit, multiplier);
  projectLogger('Buffered gas', bufferedGas);
  return [bufferedGas, simulationFails, estimatedGas, gasRevert];
}

/** These chains add their own gas to every transaction, and refuse one with only the gas of a plain transfer. */
const DEARER_CHAIN_IDS: readonly Hex[] = [CHAIN_IDS.ARBITRUM, CHAIN_IDS.MEGAETH_TESTNET];

/** A plain transfer costs the same on most chains. A custom network may count differently. */
export async function requiresFixedGas({ txMeta, messenger, isCustomNetwork }: UpdateGasRequest): Promise<boolean> {
  const { chainId, networkClientId, txParams } = txMeta;
  const { to, data, type } = txParams;
  if (isCustomNetwork || DEARER_CHAIN_IDS.includes(chainId)) return false;
  if (!to || data || type === TransactionEnvelopeType.setCode) return false;
  return (await getCode({ messenger, networkClientId, address: to })) === '0x';
}

/** Adds a buffer to an estimate, up to the allowed share of a block. A higher estimate stays unchanged. */
export function addGasBuffer(estimatedGas: Hex, blockGasLimit: Hex, multiplier: number): Hex {
  const estimate = BigInt(estimatedGas);
  const highest = (BigInt(blockGasLimit) * BigInt(MAX_GAS_BLOCK_PERCENT)) / 100n;
  // Rounded, since 1.15 * 100 is slightly less than 115 as a floating-point number.
  const padded = (estimate * BigInt(Math.round(multiplier * 100))) / 100n;
  if (estimate > highest) {
    projectLogger('Using estimated value', estimatedGas);
    return toHex(estimate);
  }
  if (padded >= highest) {
    projectLogger('Using 90% of block gas limit', highest);
    return toHex(highest);
  }
  projectLogger('Using padded estimate', padded, multiplier);
  return toHex(padded);
}

/** The recipient: for a token transfer the address in its data, not the token's contract. */
export function getEffectiveRecipient(transaction: TransactionMeta | undefined): string | undefined {
  if (!transaction) return undefined;
  const { txParams, type } = transaction;
  if (!txParams.data || !isTokenTransfer(type)) return txParams.to;
  const args = parseStandardTokenTransactionData(txParams.data)?.args;
  return (args?._to as string | undefined) ?? txParams.to;
}
