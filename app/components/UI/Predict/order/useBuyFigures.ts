import {
  getBuyAllInCostInCents,
  getDisplayBuyPrice,
  isValidPrice,
  MINIMUM_BET,
  Side,
} from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSettled } from '~/hooks/useSettled';
import type { PredictBuySheetParams } from '../entry/previewSheet';
import { takesBets } from '../entry/takesBets';
import {
  predictMarketOptions,
  predictMaxBuyOrderPreviewOptions,
  predictOrderPreviewOptions,
} from '../queries/predictQueries';
import { getStretch } from '../upDown/stretch';
import { useStretchPhase } from '../upDown/useStretchPhase';
import { usePredictBuyAvailableBalance } from './usePredictBuyAvailableBalance';
import { usePreviewError } from './usePreviewError';

/** Wait until the user has stopped typing before a price is requested. */
const TYPING_MS = 250;
/**
 * How often the price is refreshed. Less often with another token, because the quotes of its payment have to be renewed
 * too.
 */
const REFRESH_MS = { balance: 5_000, token: 30_000 };

export type BuyObstacle = 'closed' | 'too_little' | 'too_much' | 'no_preview';

/** The costs and the payout of a bet. Undefined until they are known for the current stake. */
export function useBuyFigures(
  { market, outcome, outcomeToken }: PredictBuySheetParams,
  text: string,
  { isPaused }: { isPaused: boolean },
) {
  const amount = Number(text) || 0;
  const settled = useSettled(amount, TYPING_MS);
  const token = { marketId: market.id, outcomeId: outcome.id, outcomeTokenId: outcomeToken.id };
  const { availableBalance, isBalanceLoading, isPredictBalanceSelected } = usePredictBuyAvailableBalance();

  const { data: latest } = useQuery(predictMarketOptions({ marketId: market.id }));
  const question = latest?.outcomes.find(({ id }) => id === outcome.id) ?? outcome;
  // The venue may accept orders for a while after a coin's period has ended and the result is known.
  const stretch = getStretch(market);
  const isOver = useStretchPhase(stretch) === 'ended';
  const isOpen = takesBets(question) && !isOver;

  const wanted = settled === amount && amount >= MINIMUM_BET && isOpen;
  const refetchInterval = isPaused ? false : REFRESH_MS[isPredictBalanceSelected ? 'balance' : 'token'];
  const query = useQuery({
    ...predictOrderPreviewOptions({ ...token, side: Side.BUY, size: amount }),
    enabled: wanted,
    refetchInterval,
  });
  // Until the new answer arrives, the query returns the one for the previous stake, which must not be shown or bought.
  // The same applies to an answer whose refresh has failed.
  const isAnswer = wanted && !query.isPlaceholderData && !query.isError && query.data?.maxAmountSpent === amount;
  const answer = isAnswer ? query.data : undefined;
  // The phone's clock may be slow, so the venue's time is checked too.
  const isOverThere = stretch !== undefined && answer !== undefined && answer.timestamp >= stretch.endMs;
  const preview = isOverThere ? undefined : answer;
  const lastError = usePreviewError(query);
  const previewError = wanted && !answer ? lastError : undefined;

  const most = useQuery({
    ...predictMaxBuyOrderPreviewOptions({ ...token, availableBalance }),
    enabled: isOpen && availableBalance >= MINIMUM_BET && !isPaused,
  });
  // While an order is placed, nothing is requested for a balance that has changed.
  const isMostKnown = !isBalanceLoading && (availableBalance < MINIMUM_BET || !most.isPending);

  const totalCents = preview && getBuyAllInCostInCents(preview);
  const isTooMuch = totalCents !== undefined && totalCents > toCents(availableBalance);
  const obstacle: BuyObstacle | undefined =
    !isOpen || isOverThere
      ? 'closed'
      : amount > 0 && amount < MINIMUM_BET
        ? 'too_little'
        : isTooMuch && !isBalanceLoading
          ? 'too_much'
          : previewError
            ? 'no_preview'
            : undefined;

  const price = preview?.sharePrice ?? getDisplayBuyPrice(outcomeToken);
  return {
    amount,
    preview,
    /** When the result is known, if the market has a fixed end. */
    endsAt: stretch?.endMs,
    previewError,
    obstacle,
    isCalculating: amount >= MINIMUM_BET && isOpen && !isOverThere && !preview && !previewError,
    isBalanceLoading,
    isMostKnown,
    isPredictBalanceSelected,
    availableBalance,
    /** The largest stake that the balance covers with its fees. */
    maxBetAmount: most.data?.maxAmountSpent ?? 0,
    sharePrice: isValidPrice(price) ? price : 0,
    /** Includes the fees, rounded up to whole cents. */
    total: totalCents === undefined ? undefined : totalCents / 100,
    /** In dollars: each share pays one. */
    toWin: preview?.minAmountReceived,
    /** Requests a new preview for the current stake. */
    refreshPreview: () => query.refetch(),
  };
}

export type BuyFigures = ReturnType<typeof useBuyFigures>;

const toCents = (dollars: number) => new BigNumber(dollars).shiftedBy(2).integerValue(BigNumber.ROUND_DOWN).toNumber();
