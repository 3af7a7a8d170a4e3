import {
  type BridgeQuote,
  type BridgeToken,
  isSolanaChainId,
  type QuoteStreamCompleteReason,
  RequestStatus,
} from '@nembra/bridge-controller';
import { isNativeAddress, toTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { useHasSufficientGas } from '~/hooks/useHasSufficientGas';
import {
  selectBridgeFeatureFlags,
  selectBridgeQuotes,
  selectControllerFields,
  selectSourceToken,
} from '~/selectors/bridge';
import { getNativeFee, getQuoteRefreshRate, isGaslessQuote } from '~/util/swaps';
import { selectAreQuotesCurrent, selectTradeRequest } from './tradeRequest';
import { useIsQuoteTooOld } from './useIsQuoteTooOld';
import { useQuoteRequests } from './useQuoteRequests';
import { useValidatedQuote } from './useValidatedQuote';

/** What the coins are too few for: the fee, or the account's minimum balance. */
export type CoinShortage = 'fee' | 'rest';

export type BridgeQuoteData = {
  /** The quote that would be sent. It always matches the present inputs. */
  activeQuote: BridgeQuote | undefined;
  /** The cheapest first. */
  quotes: BridgeQuote[];
  /** The inputs are complete, but no quote has arrived yet. */
  isLoading: boolean;
  /** All providers have answered, without any quote. */
  hasNoQuotes: boolean;
  noQuotesReason: QuoteStreamCompleteReason | undefined;
  /** The quote is too old to be sent, and the user has to request a new one. */
  isExpired: boolean;
  quotesLastFetchedMs: number | null;
  refreshRateMs: number;
  isGoingToRefresh: boolean;
  /** Undefined until the balance is known. */
  hasInsufficientBalance: boolean | undefined;
  /** Why there are too few coins. If coins are sold, their amount is included. */
  coinShortage: CoinShortage | undefined;
  /** The minimum balance of an account that keeps any of the source coin, in the smallest unit. */
  leastLeft: bigint;
  blockaidError: string | undefined;
};

export function useBridgeQuoteData({
  latestSourceAtomicBalance,
}: {
  latestSourceAtomicBalance: bigint | undefined;
}): BridgeQuoteData {
  useQuoteRequests();
  const request = useSelector(selectTradeRequest);
  const areCurrent = useSelector(selectAreQuotesCurrent);
  const sourceToken = useSelector(selectSourceToken);
  const flags = useSelector(selectBridgeFeatureFlags);
  const {
    quoteStreamComplete,
    quotesLoadingStatus: status,
    minimumBalanceForRentExemptionInLamports: leastLamports,
  } = useSelector(selectControllerFields);
  const found = useSelector(selectBridgeQuotes);
  const quotes = areCurrent ? found.sortedQuotes : NO_QUOTES;
  const activeQuote = (areCurrent && found.activeQuote) || undefined;
  const refreshRateMs = getQuoteRefreshRate(flags, sourceToken);
  const isGoingToRefresh = found.isQuoteGoingToRefresh;
  const quotesLastFetchedMs = found.quotesLastFetchedMs;
  const isTooOld = useIsQuoteTooOld({ lastFetchedMs: quotesLastFetchedMs, refreshRateMs, isGoingToRefresh });
  const hasGas = useHasSufficientGas({ quote: activeQuote });
  const blockaidError = useValidatedQuote(activeQuote);
  const hasEnded = status === RequestStatus.FETCHED || status === RequestStatus.ERROR;
  const hasNoQuotes = request !== null && areCurrent && hasEnded && quotes.length === 0;
  const hasInsufficientBalance =
    latestSourceAtomicBalance === undefined || !request
      ? undefined
      : BigInt(request.srcTokenAmount) > latestSourceAtomicBalance;
  const leastLeft = sourceToken && isSolanaChainId(sourceToken.chainId) ? BigInt(leastLamports ?? 0) : 0n;

  return {
    activeQuote,
    quotes,
    isLoading: request !== null && !activeQuote && !hasNoQuotes,
    hasNoQuotes,
    noQuotesReason: quoteStreamComplete?.reason,
    isExpired: activeQuote !== undefined && isTooOld,
    quotesLastFetchedMs,
    refreshRateMs,
    isGoingToRefresh,
    hasInsufficientBalance,
    coinShortage:
      hasGas === false
        ? 'fee'
        : sourceToken && request
          ? findCoinShortage({
              sourceToken,
              amount: request.srcTokenAmount,
              balance: latestSourceAtomicBalance,
              leastLeft,
              activeQuote,
            })
          : undefined,
    leastLeft,
    blockaidError,
  };
}

const NO_QUOTES: BridgeQuote[] = [];

type Sale = {
  sourceToken: BridgeToken;
  amount: string;
  balance: bigint | undefined;
  /** The minimum balance of an account that is not emptied completely. */
  leastLeft?: bigint;
  activeQuote: BridgeQuote | undefined;
};

/** When a native coin is sold, the fee is paid from the same balance. */
export function findCoinShortage({
  sourceToken,
  amount,
  balance,
  leastLeft = 0n,
  activeQuote,
}: Sale): CoinShortage | undefined {
  if (!activeQuote || balance === undefined || !isNativeAddress(sourceToken.address)) return undefined;
  if (isGaslessQuote(activeQuote.quote) || activeQuote.quote.gasSponsored) return undefined;
  const fee = new BigNumber(getNativeFee(activeQuote) ?? 0).decimalPlaces(sourceToken.decimals, BigNumber.ROUND_UP);
  const left = balance - BigInt(amount) - toTokenMinimalUnit(fee.toFixed(), sourceToken.decimals);
  if (left < 0n) return 'fee';
  return left > 0n && left < leastLeft ? 'rest' : undefined;
}
