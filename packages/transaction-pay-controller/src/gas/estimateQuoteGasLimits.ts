import { type Hex, toErrorMessage, toHex } from '@nembra/primitives';
import { getGasBuffer } from '../flags';
import type { TransactionPayControllerMessenger } from '../types';
import { projectLogger } from '../utils/log';
import { getNetworkClientId } from '../utils/rpc';

/** The expected gas, and the limit to sign. */
export type GasLimit = { estimate: number; max: number };

/** A call that the account would send for a quote. */
export type QuoteGasTransaction = {
  chainId: Hex;
  from: Hex;
  to: Hex;
  data: Hex;
  /** Decimal or hexadecimal string. */
  value?: string;
  /** The gas limit that the author of the call suggests. */
  gas?: string | number;
};

export type QuoteGasLimits = {
  /** One for each call, or a single one for an EIP-7702 batch. */
  gasLimits: GasLimit[];
  is7702: boolean;
  batchGasLimit?: GasLimit;
  totalGasEstimate: number;
  totalGasLimit: number;
  usedBatch: boolean;
};

type Estimation = {
  /** Used for a call that cannot be simulated alone, for example because it needs an earlier one. */
  fallbackGas?: GasLimit;
  fallbackOnSimulationFailure?: boolean;
  messenger: TransactionPayControllerMessenger;
  transactions: readonly QuoteGasTransaction[];
};

/** Estimates the gas of a quote's calls, which one account sends on one chain, in order. */
export async function estimateQuoteGasLimits(estimation: Estimation): Promise<QuoteGasLimits> {
  const { fallbackGas, fallbackOnSimulationFailure, messenger, transactions } = estimation;
  const [first] = transactions;
  if (!first) return summarize([], false);
  if (transactions.length > 1) {
    try {
      const limits = await estimateTogether(estimation, first);
      const is7702 = limits.length === 1;
      return { ...summarize(limits, is7702), usedBatch: true, ...(is7702 && { batchGasLimit: limits[0] }) };
    } catch (error) {
      projectLogger('Failed to estimate the calls of a quote together', toErrorMessage(error));
      if (!fallbackOnSimulationFailure) throw error;
    }
  }
  const limits = await Promise.all(
    transactions.map((transaction) =>
      estimateAlone(transaction, messenger).catch((error: unknown) => {
        const named = Number(transaction.gas ?? 0);
        const own = named ? { estimate: named, max: named } : fallbackGas;
        if (!fallbackOnSimulationFailure || !own) throw error;
        projectLogger('Taking the fallback for the gas of a call', toErrorMessage(error));
        return own;
      }),
    ),
  );
  return summarize(limits, false);
}

async function estimateTogether({ messenger, transactions }: Estimation, { chainId, from }: QuoteGasTransaction) {
  const { gasLimits } = await messenger.call('TransactionController:estimateGasBatch', {
    chainId,
    from,
    transactions: transactions.map(({ data, to, value = '0' }) => ({ data, to, value: toHex(value) })),
  });
  if (gasLimits.length !== 1 && gasLimits.length !== transactions.length)
    throw new Error('Some calls have no estimate');
  return gasLimits.map((estimate) => withBuffer(estimate, chainId, messenger));
}

async function estimateAlone(
  { chainId, data, from, to, value = '0' }: QuoteGasTransaction,
  messenger: TransactionPayControllerMessenger,
): Promise<GasLimit> {
  const { gas, simulationFails } = await messenger.call(
    'TransactionController:estimateGas',
    { data, from, to, value: toHex(value) },
    getNetworkClientId(messenger, chainId),
  );
  if (simulationFails) throw new Error(simulationFails.reason ?? 'The call would fail');
  return withBuffer(Number(gas), chainId, messenger);
}

const withBuffer = (estimate: number, chainId: Hex, messenger: TransactionPayControllerMessenger): GasLimit => ({
  estimate,
  max: Math.ceil(estimate * getGasBuffer(messenger, chainId)),
});

function summarize(gasLimits: GasLimit[], is7702: boolean): QuoteGasLimits {
  const sum = (key: keyof GasLimit) => gasLimits.reduce((total, limit) => total + limit[key], 0);
  return { gasLimits, is7702, totalGasEstimate: sum('estimate'), totalGasLimit: sum('max'), usedBatch: false };
}
