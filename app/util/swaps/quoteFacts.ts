import {
  BRIDGE_QX_FEE_RATE,
  type BridgeFeatureFlags,
  type BridgeQuote,
  type BridgeToken,
  isBitcoinChainId,
  isStellarChainId,
  isTronChainId,
  sumAmounts,
} from '@nembra/bridge-controller';
import { isYoungerThan } from '@nembra/controller-host';
import { formatChainIdToCaip } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { formatFiat } from '~/util/amounts';

type SomeQuote = Pick<BridgeQuote, 'quote' | 'chainId'> | null | undefined;

const DEFAULT_REFRESH_RATE_MS = 30_000;

/** The refresh interval of quotes in milliseconds: the source chain's, else the general one. */
export function getQuoteRefreshRate(
  bridgeConfig: Pick<BridgeFeatureFlags, 'refreshRate' | 'chains'> | undefined,
  sourceToken: Pick<BridgeToken, 'chainId'> | undefined,
): number {
  if (!bridgeConfig || !sourceToken?.chainId) return DEFAULT_REFRESH_RATE_MS;
  const ofChain = bridgeConfig.chains?.[formatChainIdToCaip(sourceToken.chainId)]?.refreshRate;
  return ofChain ?? bridgeConfig.refreshRate ?? DEFAULT_REFRESH_RATE_MS;
}

export const shouldRefreshQuote = (
  isBlocked: boolean,
  refreshCount: number,
  maxRefreshCount: number,
  isAlsoBlocked = false,
): boolean => !isBlocked && !isAlsoBlocked && refreshCount < maxRefreshCount;

/**
 * Whether the shown quotes are too old and will not be refreshed. A fetch time in the future also counts, since the
 * clock may have been set back.
 */
export const isQuoteExpired = (
  isGoingToRefresh: boolean,
  refreshRateMs: number,
  lastFetchedMs: number | null | undefined,
): boolean => !isGoingToRefresh && !!lastFetchedMs && !isYoungerThan(refreshRateMs, lastFetchedMs);

export const isGaslessQuote = (quote: Pick<BridgeQuote['quote'], 'gasIncluded' | 'gasIncluded7702'>): boolean =>
  Boolean(quote.gasIncluded7702 || quote.gasIncluded);

/** The network and relayer fees of a trade, in whole native coins of the source chain. */
export const getNativeFee = (quote: SomeQuote): string | undefined =>
  quote ? sumAmounts(quote.quote.feeData.network, quote.quote.feeData.relayer)?.normalizedAmount : undefined;

/** Formats the network fee in the user's currency, or "-" while it is unknown. */
export function formatNetworkFee(currentCurrency: string, quote: SomeQuote): string {
  if (!quote) return '-';
  const { feeData } = quote.quote;
  const fee = sumAmounts(isGaslessQuote(quote.quote) ? feeData.txFee : feeData.network);
  const isKnown = [fee?.valueInCurrency, fee?.normalizedAmount].every(
    (value) => value && Number.isFinite(Number(value)),
  );
  return isKnown ? formatFiat(new BigNumber(fee?.valueInCurrency as string), currentCurrency) : '-';
}

const CHAINS_WITH_LATE_FEES = [isBitcoinChainId, isTronChainId, isStellarChainId];

/** Whether a Bitcoin, Tron or Stellar quote still lacks its network fee, which is fetched separately. */
export function isQuoteNetworkFeeUnavailable(quote: SomeQuote): boolean {
  if (!quote?.chainId || !CHAINS_WITH_LATE_FEES.some((isSuch) => isSuch(quote.chainId))) return false;
  const fee = Number(getNativeFee(quote) ?? Number.NaN);
  return !Number.isFinite(fee) || fee <= 0;
}

/** The wallet's own fee, in percent. */
export function getNembraFeePercent(quote: SomeQuote): number {
  const bps = (quote?.quote.feeData.nembrabridge as { quoteBpsFee?: number | null } | undefined)?.quoteBpsFee;
  return typeof bps === 'number' ? bps / 100 : BRIDGE_QX_FEE_RATE;
}

/** The name of the provider that executes a trade. */
export function nameProvider({ quote }: Pick<BridgeQuote, 'quote'>): string {
  const name = quote.bridges[0] ?? quote.bridgeId;
  return name.charAt(0).toUpperCase() + name.slice(1);
}
