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

/** Nobody reads the price of an amount that is still being typed. */
const TYPING_MS = 250;
/** A price moves while the sheet is open. A payment by another token is priced anew with it, which takes longer. */
const REFRESH_MS = { balance: 5_000, token: 30_000 };

export type BuyObstacle = 'closed' | 'too_little' | 'too_much' | 'no_preview';

/** What a bet of some dollars costs and brings. Nothing is told of another amount than the one that stands there. */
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
  // The venue may take orders for a while after a coin's minutes are over, when who has won is known already.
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
  // The answer for the amount before stays until the new one comes: it must neither be read nor bought.
  // Nor one that could not be renewed.
  const isAnswer = wanted && !query.isPlaceholderData && !query.isError && query.data?.maxAmountSpent === amount;
  const answer = isAnswer ? query.data : undefined;
  // The phone's clock may be slow: that of the venue counts too.
  const isOverThere = stretch !== undefined && answer !== undefined && answer.timestamp >= stretch.endMs;
  const preview = isOverThere ? undefined : answer;
  const previewError = wanted && !answer && query.error ? query.error : undefined;

  const most = useQuery({
    ...predictMaxBuyOrderPreviewOptions({ ...token, availableBalance }),
    enabled: isOpen && availableBalance >= MINIMUM_BET && !isPaused,
  });
  const isMostKnown = !isBalanceLoading && (availableBalance < MINIMUM_BET || !most.isLoading);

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
    /** When it is known who has won, where that is a moment. */
    endsAt: stretch?.endMs,
    previewError,
    obstacle,
    isCalculating: amount >= MINIMUM_BET && isOpen && !isOverThere && !preview && !previewError,
    isBalanceLoading,
    isMostKnown,
    isPredictBalanceSelected,
    availableBalance,
    /** The largest bet that can be paid, its fees included. */
    maxBetAmount: most.data?.maxAmountSpent ?? 0,
    sharePrice: isValidPrice(price) ? price : 0,
    /** Fees included, and never less than what leaves. */
    totalCents,
    total: totalCents === undefined ? undefined : totalCents / 100,
    /** A share pays a dollar. */
    toWin: preview?.minAmountReceived,
    /** What is asked for now, whatever is on the screen. */
    refreshPreview: () => query.refetch(),
  };
}

export type BuyFigures = ReturnType<typeof useBuyFigures>;

const toCents = (dollars: number) => new BigNumber(dollars).shiftedBy(2).integerValue(BigNumber.ROUND_DOWN).toNumber();
