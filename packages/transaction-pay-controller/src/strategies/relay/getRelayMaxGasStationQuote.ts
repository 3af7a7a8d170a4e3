/*
 * Quotes a payment of a whole balance so that gas paid from the same token still fits. A first
 * quote covers the full amount; if its gas cannot come from a separate native balance, the cost is
 * estimated, raised by a margin and subtracted, and a second quote is requested for the rest. A
 * missing cost, too small a balance or a failed second quote leads back to the first one. Errors
 * of the first quote reach the caller, while those of the probe and the second quote are logged
 * and swallowed.
 */
import { createModuleLogger } from '@nembra/controller-host';
import { BigNumber } from 'bignumber.js';
import { getGasStationCostInSourceTokenRaw } from '../../gas/gasStation';
import type {
  PayStrategyQuotesRequest,
  TransactionPayControllerMessenger,
  TransactionPayQuoteRequest,
} from '../../types';
import { projectLogger } from '../../utils/log';
import { getNativeToken, getTokenBalance, getTokenInfo, isNativeToken } from '../../utils/tokens';
import type { RelayPayQuote } from './quotes';

const log = createModuleLogger(projectLogger, 'relay-max-gas-station');

/** The share of the amount that is used to estimate the cost when the whole amount cannot be simulated. */
export const PROBE_AMOUNT_RATIO = 0.25;

export const GasCostSource = { GasStation: 'gas-station', Probe: 'probe', Quote: 'quote' } as const;
/**
 * The amount is in raw units of the source token, so it can be subtracted from the source amount
 * directly.
 */
type GasCost = { amount: string; source: (typeof GasCostSource)[keyof typeof GasCostSource] };

type Context = {
  /**
   * This is passed on unchanged with each quote; only the amount in the single request varies.
   */
  fullRequest: PayStrategyQuotesRequest;
  getSingleQuote: (
    request: TransactionPayQuoteRequest,
    fullRequest: PayStrategyQuotesRequest,
  ) => Promise<RelayPayQuote>;
  messenger: TransactionPayControllerMessenger;
  request: TransactionPayQuoteRequest;
};

/** A quote for the account's whole balance of a token, minus the gas if that is paid from it too. */
export async function getRelayMaxGasStationQuote(context: Context): Promise<RelayPayQuote> {
  const { fullRequest, getSingleQuote, messenger, request } = context;
  const { sourceBalanceRaw, sourceChainId, sourceTokenAddress, sourceTokenAmount } = request;
  const phase1 = await getSingleQuote(request, fullRequest);
  if (phase1.original.nembra.isExecute) return phase1;
  // The native balance check would mislead for the coin itself, because the balance that seems to
  // cover the gas is the one being spent.
  const isCoin = isNativeToken(sourceChainId, sourceTokenAddress);
  if (
    !isCoin &&
    checkEnoughNativeBalanceIfSourceGasFeeTokenNotUsed(phase1, messenger, request).hasEnoughNativeBalance
  ) {
    return phase1;
  }
  const found = isCoin ? await getCostInCoins(phase1, context) : await getCostInToken(phase1, context);
  const gasCost = found && { ...found, amount: withMargin(found.amount) };
  if (!gasCost) return fallbackToPhase1(phase1, 'No gas cost in the source token', { sourceTokenAddress });
  // With an amount and balance of 1,000,000 and a cost of 50,000, the margin makes the cost 55,000
  // and leaves 945,000. Both together are exactly the balance, so the second quote is requested.
  const adjusted = getAdjustedSourceAmount(sourceTokenAmount, gasCost.amount);
  if (!adjusted.gt(0) || !isAdjustedAmountAffordable(adjusted, gasCost.amount, sourceBalanceRaw)) {
    return fallbackToPhase1(phase1, 'The balance does not cover the gas', { gasCost });
  }
  const phase2 = await getAdjustedPhase2Quote(adjusted, gasCost, context);
  if (!phase2) return phase1;
  const { isSourceGasFeeToken, sourceNetwork } = phase2.fees;
  // The new quote has its own gas cost, which must fit as well. After 945,000, a maximum of 60,000
  // would exceed a balance of 1,000,000 and bring back the first quote.
  const isPayable = isAdjustedAmountAffordable(adjusted, sourceNetwork.max.raw, sourceBalanceRaw);
  // For a token, the fee must really be charged in it; otherwise the cost is in native units and
  // the comparison above means nothing.
  if (!(isCoin || isSourceGasFeeToken) || !isPayable) {
    return fallbackToPhase1(phase1, 'The adjusted quote cannot be paid', { isSourceGasFeeToken, sourceNetwork });
  }
  markQuoteAsMaxGasStation(phase2);
  return phase2;
}

/** Spending all coins cannot be simulated, as none are left for the gas; a smaller amount gives the cost. */
async function getCostInCoins(phase1: RelayPayQuote, context: Context): Promise<GasCost> {
  // Without a probe the first quote's own maximum is used, so a coin always gets a cost.
  const probe = await requestProbeQuote(context);
  const { max } = (probe ?? phase1).fees.sourceNetwork;
  return { amount: max.raw, source: probe ? GasCostSource.Probe : GasCostSource.Quote };
}

/** Gas may cost more by the time of the next quote. */
const withMargin = (amount: string) => new BigNumber(amount).times(1.1).integerValue(BigNumber.ROUND_CEIL).toFixed();

async function getCostInToken(phase1: RelayPayQuote, context: Context): Promise<GasCost | undefined> {
  const { messenger, request } = context;
  // The probe comes last because it takes another quote request.
  const known = await getGasCostFromQuoteOrGasStation(phase1, messenger, request);
  if (known) return known;
  const amount = await getProbeGasCostInSourceTokenRaw(context);
  return amount === undefined ? undefined : { amount, source: GasCostSource.Probe };
}

export function checkEnoughNativeBalanceIfSourceGasFeeTokenNotUsed(
  { fees }: Pick<RelayPayQuote, 'fees'>,
  messenger: TransactionPayControllerMessenger,
  { from, sourceChainId }: TransactionPayQuoteRequest,
): { hasEnoughNativeBalance: boolean; nativeBalance?: string; nativeGasCostRaw?: string } {
  // The fee is then in token units, so comparing it with a native balance would be meaningless.
  if (fees.isSourceGasFeeToken) return { hasEnoughNativeBalance: false };
  const nativeGasCostRaw = fees.sourceNetwork.max.raw;
  const nativeBalance = getTokenBalance(messenger, from, sourceChainId, getNativeToken(sourceChainId));
  return {
    hasEnoughNativeBalance: new BigNumber(nativeBalance).gte(nativeGasCostRaw),
    nativeBalance,
    nativeGasCostRaw,
  };
}

export async function getGasCostFromQuoteOrGasStation(
  { fees, original }: RelayPayQuote,
  messenger: TransactionPayControllerMessenger,
  request: TransactionPayQuoteRequest,
): Promise<GasCost | undefined> {
  if (fees.isSourceGasFeeToken) {
    const { raw } = fees.sourceNetwork.max;
    log('Gas cost already in source token units', { raw });
    return { amount: raw, source: GasCostSource.Quote };
  }
  const [firstStepData] = original.calls;
  // The gas station estimate starts from the first call, so a quote without calls has no cost
  // here.
  if (!firstStepData) return undefined;
  // The first call stands beside totals for the whole payment: gas limits are added up, and two
  // steps with one and two items count as three.
  const cost = await getGasStationCostInSourceTokenRaw({
    firstStepData,
    messenger,
    request,
    totalGasEstimate: original.nembra.gasLimits.reduce((sum, limit) => sum + limit, 0),
    totalItemCount: original.steps.reduce((count, { items }) => count + items.length, 0),
  });
  return cost && { amount: cost.raw, source: GasCostSource.GasStation };
}

export async function getProbeGasCostInSourceTokenRaw(context: Context): Promise<string | undefined> {
  const probe = await requestProbeQuote(context);
  // The cost is taken over unscaled, although the probe moves just a part of the amount.
  const cost = probe && (await getGasCostFromQuoteOrGasStation(probe, context.messenger, context.request));
  return cost?.amount;
}

async function requestProbeQuote({ fullRequest, getSingleQuote, messenger, request }: Context) {
  const { sourceChainId, sourceTokenAddress, sourceTokenAmount } = request;
  const info = getTokenInfo(messenger, sourceTokenAddress, sourceChainId);
  const probeAmount = info && getProbeSourceAmountRaw(sourceTokenAmount, info.decimals);
  // A probe for the full amount would only repeat the first quote. An unknown token gives no probe
  // either, as its decimals are needed.
  if (!probeAmount || probeAmount === sourceTokenAmount) return undefined;
  log('Requesting probe quote for gas station estimation', { originalSourceAmount: sourceTokenAmount, probeAmount });
  return getSingleQuote({ ...request, sourceTokenAmount: probeAmount }, fullRequest).catch((error) => {
    log('Probe quote request failed', error);
    return undefined;
  });
}

/** A quarter of the amount, but at least a hundredth of a whole token, and at most everything. */
export function getProbeSourceAmountRaw(amount: string, decimals: number): string | undefined {
  const all = new BigNumber(amount);
  if (!all.gt(0)) return undefined;
  // At six decimals this is 10,000. An amount of 1,000,000 is probed with 250,000, one of 20,000
  // with 10,000, and one of 8,000 with all of it. Tokens with fewer than two decimals get a
  // minimum of one raw unit.
  const least = new BigNumber(10).pow(Math.max(0, decimals - 2));
  const probe = BigNumber.min(
    BigNumber.max(all.times(PROBE_AMOUNT_RATIO).integerValue(BigNumber.ROUND_DOWN), least),
    all,
  );
  return probe.integerValue(BigNumber.ROUND_DOWN).toFixed();
}

const getAdjustedSourceAmount = (amount: string, gasCost: string) =>
  new BigNumber(amount).minus(gasCost).integerValue(BigNumber.ROUND_DOWN);

const isAdjustedAmountAffordable = (adjusted: BigNumber, gasCost: string, balance: string) =>
  adjusted.plus(gasCost).lte(balance);

async function getAdjustedPhase2Quote(
  adjustedAmount: BigNumber,
  gasCost: GasCost,
  { fullRequest, getSingleQuote, request }: Context,
): Promise<RelayPayQuote | undefined> {
  log('Requesting adjusted max quote', {
    adjustedAmount,
    gasCostInSourceToken: gasCost.amount,
    gasEstimateSource: gasCost.source,
    originalAmount: request.sourceTokenAmount,
  });
  // toFixed keeps plain digits, where toString would switch to an exponent from 10^21 on, a size
  // that raw amounts with 18 decimals can reach.
  return getSingleQuote({ ...request, sourceTokenAmount: adjustedAmount.toFixed() }, fullRequest).catch((error) => {
    log('Adjusted quote request failed, falling back to phase-1 quote', error);
    return undefined;
  });
}

function fallbackToPhase1(phase1: RelayPayQuote, message: string, details: object): RelayPayQuote {
  log(message, details);
  return phase1;
}

/**
 * Changes the quote in place. It is called after the last check, so a first quote returned as the
 * fallback does not get the mark here.
 */
export function markQuoteAsMaxGasStation({ original }: RelayPayQuote): void {
  original.nembra.isMaxGasStation = true;
}
