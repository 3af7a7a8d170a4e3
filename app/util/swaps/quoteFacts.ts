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
import { formatChainIdToCaip } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { formatFiat } from '~/util/amounts';

type SomeQuote = Pick<BridgeQuote, 'quote' | 'chainId'> | null | undefined;

const DEFAULT_REFRESH_RATE_MS = 30_000;

/** In milliseconds: the source chain's own, else the one for all. */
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

/** Whether the quotes on the screen are stale, and no new ones come by themselves. The clock may have been set back. */
export const isQuoteExpired = (
  isGoingToRefresh: boolean,
  refreshRateMs: number,
  lastFetchedMs: number | null | undefined,
): boolean => !isGoingToRefresh && !!lastFetchedMs && Math.abs(Date.now() - lastFetchedMs) > refreshRateMs;

export const isGaslessQuote = (quote: Pick<BridgeQuote['quote'], 'gasIncluded' | 'gasIncluded7702'>): boolean =>
  Boolean(quote.gasIncluded7702 || quote.gasIncluded);

/** In whole coins of the source chain: what a trade needs of them beyond its amount. */
export const getNativeFee = (quote: SomeQuote): string | undefined =>
  quote ? sumAmounts(quote.quote.feeData.network, quote.quote.feeData.relayer)?.normalizedAmount : undefined;

/** "-" while it is unknown. */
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

/** Of some chains the fee comes from elsewhere, and may not have come. */
export function isQuoteNetworkFeeUnavailable(quote: SomeQuote): boolean {
  if (!quote?.chainId || !CHAINS_WITH_LATE_FEES.some((isSuch) => isSuch(quote.chainId))) return false;
  const fee = Number(getNativeFee(quote) ?? Number.NaN);
  return !Number.isFinite(fee) || fee <= 0;
}

/** In percent. */
export function getNembraFeePercent(quote: SomeQuote): number {
  const bps = (quote?.quote.feeData.nembrabridge as { quoteBpsFee?: number | null } | undefined)?.quoteBpsFee;
  return typeof bps === 'number' ? bps / 100 : BRIDGE_QX_FEE_RATE;
}

/** Who carries a trade out. */
export function nameProvider({ quote }: Pick<BridgeQuote, 'quote'>): string {
  const name = quote.bridges[0] ?? quote.bridgeId;
  return name.charAt(0).toUpperCase() + name.slice(1);
}
