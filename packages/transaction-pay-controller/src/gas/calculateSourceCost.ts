import { type Hex, toHex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { TransactionPayAmount, TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../types';
import {
  computeTokenAmounts,
  getLiveTokenBalance,
  getNativeToken,
  getTokenFiatRate,
  getTokenInfo,
} from '../utils/tokens';
import { calculateGasCost, type GasPrices, getGasPrices } from './calculateGasCost';
import { estimateQuoteGasLimits, type GasLimit, type QuoteGasTransaction } from './estimateQuoteGasLimits';
import { getGasStationCostInSourceTokenRaw } from './gasStation';

export type SourceCost = {
  /** In the source chain's coin, or in the spent token. */
  sourceNetwork: { estimate: TransactionPayAmount; max: TransactionPayAmount };
  /** Whether the relay takes its fee in the spent token. */
  isGasFeeToken: boolean;
  /** The gas limits to sign: one for each call, or a single one for an EIP-7702 batch. */
  gasLimits: number[];
  is7702: boolean;
  /** The offered gas prices. The cost shown to the user holds only with these. */
  prices: GasPrices;
};

/** A relay quotes its price again when the payment is sent, so keep a margin. */
const RELAY_PRICE_MARGIN = 1.25;

/** The network cost of a quote's calls, and whether it is paid in coins or in the spent token. */
export async function calculateSourceCost({
  calls,
  fallbackGas,
  messenger,
  request,
}: {
  calls: readonly Omit<QuoteGasTransaction, 'chainId' | 'from'>[];
  fallbackGas: GasLimit;
  messenger: TransactionPayControllerMessenger;
  request: Pick<
    TransactionPayQuoteRequest,
    'from' | 'isPostQuote' | 'paymentOverride' | 'sourceChainId' | 'sourceTokenAddress'
  >;
}): Promise<SourceCost> {
  const { from, isPostQuote, paymentOverride, sourceChainId: chainId } = request;
  const [limits, prices, coins, layer1Wei] = await Promise.all([
    estimateQuoteGasLimits({
      fallbackGas,
      fallbackOnSimulationFailure: true,
      messenger,
      transactions: calls.map((call) => ({ ...call, chainId, from })),
    }),
    getGasPrices(messenger, chainId),
    getLiveTokenBalance(messenger, from, chainId, getNativeToken(chainId)),
    getLayer1Fees(calls, { from, messenger, chainId }),
  ]);
  const { is7702, totalGasEstimate, totalGasLimit } = limits;
  const gasLimits = limits.gasLimits.map(({ max }) => max);
  const cost = (gas: number, isMax: boolean) => calculateGasCost({ chainId, gas, isMax, layer1Wei, messenger, prices });
  const inCoins: SourceCost = {
    gasLimits,
    is7702,
    isGasFeeToken: false,
    prices,
    sourceNetwork: { estimate: cost(totalGasEstimate, false), max: cost(totalGasLimit, true) },
  };
  const carried = calls.reduce((sum, { value = '0' }) => sum + BigInt(value), 0n);
  if (BigInt(coins) >= BigInt(inCoins.sourceNetwork.max.raw) + carried) return inCoins;
  // A payment override funds the payment itself, but no relay fee.
  if (paymentOverride && !isPostQuote) return inCoins;
  const inToken = await calculateCostInToken({ calls, messenger, request, totalGasEstimate });
  return inToken
    ? { ...inCoins, gasLimits: [totalGasLimit], is7702: true, isGasFeeToken: true, sourceNetwork: inToken }
    : inCoins;
}

/** Layer 2 chains also charge for the data that a call stores on layer 1. */
async function getLayer1Fees(
  calls: readonly Omit<QuoteGasTransaction, 'chainId' | 'from'>[],
  { chainId, from, messenger }: { chainId: Hex; from: Hex; messenger: TransactionPayControllerMessenger },
): Promise<bigint> {
  const fees = await Promise.all(
    calls.map(({ data, to, value = '0' }) =>
      messenger.call('TransactionController:getLayer1GasFee', {
        chainId,
        transactionParams: { data, from, to, value: toHex(value) },
      }),
    ),
  );
  return fees.reduce((sum, fee) => sum + BigInt(fee ?? 0), 0n);
}

async function calculateCostInToken({
  calls: [first, ...others],
  messenger,
  request,
  totalGasEstimate,
}: {
  calls: readonly { to: Hex; data: Hex; value?: string }[];
  messenger: TransactionPayControllerMessenger;
  request: Pick<TransactionPayQuoteRequest, 'from' | 'sourceChainId' | 'sourceTokenAddress'>;
  totalGasEstimate: number;
}): Promise<SourceCost['sourceNetwork'] | undefined> {
  const { sourceChainId, sourceTokenAddress } = request;
  const rate = getTokenFiatRate(messenger, sourceTokenAddress, sourceChainId);
  const info = getTokenInfo(messenger, sourceTokenAddress, sourceChainId);
  if (!first || !rate || !info) return undefined;
  const price = await getGasStationCostInSourceTokenRaw({
    firstStepData: first,
    messenger,
    request,
    totalGasEstimate,
    totalItemCount: others.length + 1,
  });
  if (!price) return undefined;
  const max = new BigNumber(price.raw).times(RELAY_PRICE_MARGIN).integerValue(BigNumber.ROUND_CEIL).toFixed();
  return {
    estimate: computeTokenAmounts(price.raw, info.decimals, rate),
    max: computeTokenAmounts(max, info.decimals, rate),
  };
}
