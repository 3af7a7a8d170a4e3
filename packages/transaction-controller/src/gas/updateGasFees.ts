import type { GasFeeData } from '@nembra/gas-fee-controller';
import { type Hex, QuantitySchema } from '@nembra/primitives';
import type { TransactionControllerMessenger } from '../messenger';
import {
  type DappSuggestedGasFees,
  type GasFeeEstimateLevel,
  type GasFeeEstimates,
  GasFeeEstimateType,
  type TransactionMeta,
  type TransactionParams,
  TransactionType,
  UserFeeLevel,
} from '../types';
import { getReplaceUnderpricedDappGasFeesEnabled, getReplaceUnderpricedSavedGasFeesEnabled } from '../utils/flags';
import { projectLogger } from '../utils/log';
import { rpcRequest } from '../utils/network';
import { type GasFeeFlow, getGasFeeFlow } from './gasFeeFlows';
import { isFarAboveEstimates } from './isFarAboveEstimates';
import { gweiDecimalToWeiHex } from './units';

/** The fees that the user saved for an account and chain, as decimal strings in gwei. */
export type SavedGasFees = { level?: string; gasPrice?: string; maxBaseFee?: string; priorityFee?: string };

export type GetSavedGasFees = (transactionOrChainId: TransactionMeta | Hex) => SavedGasFees | undefined;

export type UpdateGasFeesRequest = {
  eip1559: boolean;
  gasFeeFlows: GasFeeFlow[];
  getGasFeeEstimates: (request: { networkClientId: string }) => Promise<GasFeeData>;
  getSavedGasFees: GetSavedGasFees;
  messenger: TransactionControllerMessenger;
  /** Changed in place. */
  txMeta: TransactionMeta;
};

type SuggestedGasFees = {
  maxFeePerGas?: Hex;
  maxPriorityFeePerGas?: Hex;
  gasPrice?: Hex;
  isEstimateLevelApplied?: boolean;
  low?: { maxFeePerGas: Hex };
  estimates?: GasFeeEstimates;
};

type FeeChoice = UpdateGasFeesRequest & {
  initialParams: TransactionParams;
  savedGasFees: SavedGasFees | undefined;
  suggestedGasFees: SuggestedGasFees;
};

// The fees of these types are part of a quoted price.
const TYPES_WITHOUT_SAVED_FEES: readonly (TransactionType | undefined)[] = [
  TransactionType.swap,
  TransactionType.swapApproval,
  TransactionType.swapAndSend,
  TransactionType.bridge,
  TransactionType.bridgeApproval,
];

/** Sets the fees of a transaction from the request, the user's saved fees and the current estimates. */
export async function updateGasFees(request: UpdateGasFeesRequest): Promise<void> {
  const { txMeta, messenger } = request;
  const { txParams } = txMeta;
  const initialParams = { ...txParams };
  const hasRequestFees = initialParams.gasPrice ?? initialParams.maxFeePerGas ?? initialParams.maxPriorityFeePerGas;
  const usesSavedFees = !TYPES_WITHOUT_SAVED_FEES.includes(txMeta.type) && !hasRequestFees;
  let savedGasFees = usesSavedFees ? request.getSavedGasFees(txMeta) : undefined;

  const suggestedGasFees = await getSuggestedGasFees({ ...request, initialParams, savedGasFees });
  projectLogger('Suggested gas fees', suggestedGasFees);
  if (shouldIgnoreUnderpricedSavedGasFees(savedGasFees, suggestedGasFees, request)) {
    projectLogger(
      'Ignoring saved custom gas fees below low estimate',
      savedGasFees?.maxBaseFee,
      suggestedGasFees.low?.maxFeePerGas,
    );
    savedGasFees = undefined;
  } else if (savedGasFees && suggestedGasFees.estimates && isOverpriced(savedGasFees, suggestedGasFees.estimates)) {
    projectLogger('Ignoring saved custom gas fees far above the high estimate', savedGasFees);
    savedGasFees = undefined;
  }

  const choice: FeeChoice = { ...request, messenger, initialParams, savedGasFees, suggestedGasFees };
  setOrDelete(txParams, 'maxFeePerGas', getMaxFeePerGas(choice));
  setOrDelete(txParams, 'maxPriorityFeePerGas', getMaxPriorityFeePerGas(choice));
  setOrDelete(txParams, 'gasPrice', getGasPrice(choice));
  txMeta.userFeeLevel = getUserFeeLevel(choice);
  const { maxFeePerGas, maxPriorityFeePerGas, gasPrice } = txParams;
  projectLogger('Updated gas fee properties', { maxFeePerGas, maxPriorityFeePerGas, gasPrice });

  if (txParams.maxFeePerGas || txParams.maxPriorityFeePerGas) delete txParams.gasPrice;
  if (txParams.gasPrice) {
    delete txParams.maxFeePerGas;
    delete txParams.maxPriorityFeePerGas;
  }
  updateDefaultGasEstimates(txMeta);
}

function setOrDelete(params: TransactionParams, key: 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas', fee?: Hex) {
  if (fee) params[key] = fee;
  else delete params[key];
}

function updateDefaultGasEstimates(txMeta: TransactionMeta): void {
  const { maxFeePerGas, maxPriorityFeePerGas, gasPrice } = txMeta.txParams;
  txMeta.defaultGasEstimates = {
    ...txMeta.defaultGasEstimates,
    maxFeePerGas,
    maxPriorityFeePerGas,
    gasPrice,
    estimateType: txMeta.userFeeLevel,
  };
}

async function getSuggestedGasFees(request: Omit<FeeChoice, 'suggestedGasFees'>): Promise<SuggestedGasFees> {
  const { eip1559, gasFeeFlows, getGasFeeEstimates, initialParams, messenger, savedGasFees, txMeta } = request;
  const { chainId, isInternal, networkClientId } = txMeta;
  const hasDappFees = eip1559 && Boolean(initialParams.maxFeePerGas && initialParams.maxPriorityFeePerGas);
  const canReplace = hasDappFees && !isInternal && getReplaceUnderpricedDappGasFeesEnabled({ messenger, chainId });
  if ((!eip1559 && initialParams.gasPrice) || (hasDappFees && !canReplace)) return {};

  try {
    const gasFeeControllerData = await getGasFeeEstimates({ networkClientId });
    const flow = getGasFeeFlow(txMeta, gasFeeFlows, messenger);
    const { estimates } = await flow.getGasFees({ gasFeeControllerData, messenger, transactionMeta: txMeta });
    const level = savedGasFees?.level as GasFeeEstimateLevel | undefined;
    switch (estimates.type) {
      case GasFeeEstimateType.FeeMarket:
        return {
          ...((level && estimates[level]) || estimates.medium),
          isEstimateLevelApplied: true,
          low: estimates.low,
          estimates,
        };
      case GasFeeEstimateType.Legacy:
        return { gasPrice: (level && estimates[level]) || estimates.medium, isEstimateLevelApplied: true, estimates };
      case GasFeeEstimateType.GasPrice:
        return { gasPrice: estimates.gasPrice, isEstimateLevelApplied: false, estimates };
      default:
        throw new Error(
          `Unsupported gas fee estimate type returned from flow: ${(estimates as { type: string }).type}`,
        );
    }
  } catch (error) {
    projectLogger('Failed to get suggested gas fees', error);
    if (hasDappFees) return {};
  }
  const gasPrice = await rpcRequest({
    messenger,
    networkClientId,
    method: 'eth_gasPrice',
    params: [],
    schema: QuantitySchema,
  });
  return { gasPrice, estimates: { type: GasFeeEstimateType.GasPrice, gasPrice } };
}

function isOverpriced({ gasPrice, maxBaseFee, priorityFee }: SavedGasFees, estimates: GasFeeEstimates): boolean {
  const [price, maxFeePerGas, maxPriorityFeePerGas] = [gasPrice, maxBaseFee, priorityFee].map((gwei) =>
    gwei ? gweiDecimalToWeiHex(gwei) : undefined,
  );
  return isFarAboveEstimates({ gasPrice: price, maxFeePerGas, maxPriorityFeePerGas }, estimates);
}

function shouldIgnoreUnderpricedSavedGasFees(
  savedGasFees: SavedGasFees | undefined,
  suggestedGasFees: SuggestedGasFees,
  { eip1559, messenger, txMeta: { chainId } }: UpdateGasFeesRequest,
): boolean {
  return Boolean(
    eip1559 &&
      savedGasFees?.maxBaseFee &&
      getReplaceUnderpricedSavedGasFeesEnabled({ messenger, chainId }) &&
      isBelowLowEstimate(gweiDecimalToWeiHex(savedGasFees.maxBaseFee), suggestedGasFees),
  );
}

function shouldIgnoreDappGasFees({
  eip1559,
  initialParams: { gasPrice, maxFeePerGas, maxPriorityFeePerGas },
  messenger,
  savedGasFees,
  suggestedGasFees,
  txMeta: { chainId, isInternal },
}: FeeChoice): boolean {
  if (!eip1559 || savedGasFees || isInternal) return false;
  if (!getReplaceUnderpricedDappGasFeesEnabled({ messenger, chainId })) return false;
  const dappMaxFee = maxFeePerGas ?? (maxPriorityFeePerGas ? undefined : gasPrice);
  return dappMaxFee !== undefined && isBelowLowEstimate(dappMaxFee, suggestedGasFees);
}

function isBelowLowEstimate(fee: Hex, { low, maxFeePerGas, maxPriorityFeePerGas }: SuggestedGasFees): boolean {
  if (!low || !maxFeePerGas || !maxPriorityFeePerGas) return false;
  return isFeeBelowLowEstimate(fee, low.maxFeePerGas);
}

export function isFeeBelowLowEstimate(fee: Hex, lowMaxFeePerGas: Hex): boolean {
  return BigInt(fee) < BigInt(lowMaxFeePerGas);
}

function getMaxFeePerGas(choice: FeeChoice): Hex | undefined {
  const { eip1559, initialParams, savedGasFees, suggestedGasFees } = choice;
  if (!eip1559) return undefined;
  if (savedGasFees?.maxBaseFee) {
    return chosen('Using maxFeePerGas from savedGasFees', gweiDecimalToWeiHex(savedGasFees.maxBaseFee));
  }
  if (shouldIgnoreDappGasFees(choice)) {
    const dappFee = initialParams.maxFeePerGas ?? initialParams.gasPrice;
    projectLogger(
      'Ignoring dapp-suggested maxFeePerGas below low estimate',
      dappFee,
      suggestedGasFees.low?.maxFeePerGas,
    );
  } else if (initialParams.maxFeePerGas) {
    return chosen('Using maxFeePerGas from request', initialParams.maxFeePerGas);
  } else if (initialParams.gasPrice && !initialParams.maxPriorityFeePerGas) {
    return chosen('Setting maxFeePerGas to gasPrice from request', initialParams.gasPrice);
  }
  if (suggestedGasFees.maxFeePerGas) return chosen('Using suggested maxFeePerGas', suggestedGasFees.maxFeePerGas);
  if (suggestedGasFees.gasPrice) {
    return chosen('Setting maxFeePerGas to suggested gasPrice', suggestedGasFees.gasPrice);
  }
  return chosen('maxFeePerGas not set');
}

function getMaxPriorityFeePerGas(choice: FeeChoice): Hex | undefined {
  const { eip1559, initialParams, savedGasFees, suggestedGasFees, txMeta } = choice;
  if (!eip1559) return undefined;
  const { maxFeePerGas } = txMeta.txParams;
  if (savedGasFees?.priorityFee) {
    return chosen(
      'Using maxPriorityFeePerGas from savedGasFees.priorityFee',
      capAt(gweiDecimalToWeiHex(savedGasFees.priorityFee), maxFeePerGas),
    );
  }
  if (!shouldIgnoreDappGasFees(choice)) {
    const isPair = initialParams.maxFeePerGas !== undefined;
    if (initialParams.maxPriorityFeePerGas) {
      const fee = initialParams.maxPriorityFeePerGas;
      return chosen('Using maxPriorityFeePerGas from request', isPair ? fee : capAt(fee, maxFeePerGas));
    }
    if (initialParams.gasPrice && !isPair) {
      return chosen('Setting maxPriorityFeePerGas to gasPrice from request', initialParams.gasPrice);
    }
  }
  if (suggestedGasFees.maxPriorityFeePerGas) {
    return chosen('Using suggested maxPriorityFeePerGas', capAt(suggestedGasFees.maxPriorityFeePerGas, maxFeePerGas));
  }
  // A high maximum costs nothing, unless it is also used as the tip.
  if (maxFeePerGas && suggestedGasFees.gasPrice) {
    return chosen('Setting maxPriorityFeePerGas to suggested gasPrice', capAt(suggestedGasFees.gasPrice, maxFeePerGas));
  }
  if (maxFeePerGas) return chosen('Setting maxPriorityFeePerGas to maxFeePerGas', maxFeePerGas);
  return chosen('maxPriorityFeePerGas not set');
}

// The maximum may come from another source than the tip, and a node refuses a tip above it.
function capAt(fee: Hex, maxFeePerGas: Hex | undefined): Hex {
  return maxFeePerGas && BigInt(fee) > BigInt(maxFeePerGas) ? maxFeePerGas : fee;
}

function getGasPrice({ eip1559, initialParams, savedGasFees, suggestedGasFees }: FeeChoice): Hex | undefined {
  if (eip1559) return undefined;
  if (savedGasFees?.gasPrice) {
    return chosen('Using gasPrice from savedGasFees.gasPrice', gweiDecimalToWeiHex(savedGasFees.gasPrice));
  }
  if (initialParams.gasPrice) return chosen('Using gasPrice from request', initialParams.gasPrice);
  if (suggestedGasFees.maxFeePerGas) return chosen('Using suggested maxFeePerGas', suggestedGasFees.maxFeePerGas);
  if (suggestedGasFees.gasPrice) return chosen('Using suggested gasPrice', suggestedGasFees.gasPrice);
  return chosen('gasPrice not set');
}

function chosen(reason: string, fee?: Hex): Hex | undefined {
  projectLogger(reason, fee);
  return fee;
}

function getUserFeeLevel(choice: FeeChoice): string {
  const { initialParams, savedGasFees, suggestedGasFees, txMeta } = choice;
  if (savedGasFees) {
    const { level, maxBaseFee, priorityFee, gasPrice } = savedGasFees;
    const isLevelOnly = level && !maxBaseFee && !priorityFee && !gasPrice;
    return isLevelOnly && suggestedGasFees.isEstimateLevelApplied ? level : UserFeeLevel.CUSTOM;
  }
  if (shouldIgnoreDappGasFees(choice)) return UserFeeLevel.MEDIUM;
  const hasFeeMarketFees = initialParams.maxFeePerGas !== undefined || initialParams.maxPriorityFeePerGas !== undefined;
  if (initialParams.gasPrice && !hasFeeMarketFees) {
    return txMeta.isInternal ? UserFeeLevel.CUSTOM : UserFeeLevel.DAPP_SUGGESTED;
  }
  const hasSuggestion =
    Boolean(suggestedGasFees.maxFeePerGas && suggestedGasFees.maxPriorityFeePerGas) ||
    suggestedGasFees.gasPrice !== undefined;
  if (!hasFeeMarketFees && hasSuggestion) return UserFeeLevel.MEDIUM;
  return txMeta.isInternal ? UserFeeLevel.MEDIUM : UserFeeLevel.DAPP_SUGGESTED;
}

/** The fees that a dapp requested, unchanged. Undefined for the wallet's own transactions. */
export function generateDappSuggestedGasFees(
  { gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas }: TransactionParams,
  origin: string | undefined,
  isInternal: boolean | undefined,
): DappSuggestedGasFees | undefined {
  if (isInternal || !origin) return undefined;
  const fees: DappSuggestedGasFees = gasPrice
    ? { gasPrice }
    : maxFeePerGas || maxPriorityFeePerGas
      ? { maxFeePerGas, maxPriorityFeePerGas }
      : {};
  if (gas) fees.gas = gas;
  return Object.keys(fees).length > 0 ? fees : undefined;
}
