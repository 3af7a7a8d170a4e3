import {
  isValidPrice,
  type MarketPriceUpdate,
  type PredictPositionRecord,
  PredictPositionStatus,
} from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { predictPositionsOptions } from '../queries/predictQueries';
import { usePredictAddress } from '../queries/selectedAccount';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import { ASK_AGAIN_MS } from '../queries/usePredictBalance';

const NONE: PredictPositionRecord[] = [];

export const isOpenPosition = ({ status }: PredictPositionRecord) => status === PredictPositionStatus.OPEN;

/** Updates a position with the price at which its shares could be sold now. */
function atLivePrice(
  position: PredictPositionRecord,
  getPrice: (tokenId: string) => MarketPriceUpdate | undefined,
): PredictPositionRecord {
  const bid = isOpenPosition(position) ? getPrice(position.outcomeTokenId)?.bestBid : undefined;
  return isValidPrice(bid) ? { ...position, price: bid, currentValue: position.size * bid } : position;
}

/** How often to check whether a market was decided, because the venue sends no event for this. */
const LOOK_AGAIN_MS = 30_000;

/** The positions of the selected account, optionally only those in the given markets. */
export function usePredictPositions({
  enabled = true,
  livePriceUpdates = false,
  marketIds,
}: {
  enabled?: boolean;
  livePriceUpdates?: boolean;
  marketIds?: readonly string[];
} = {}) {
  const address = usePredictAddress();
  const { data, isFetched, isFetching, isLoading, error, refetch } = useQuery({
    ...predictPositionsOptions({ address: address ?? '' }),
    enabled: enabled && Boolean(address),
    refetchInterval: ({ state }) =>
      state.status === 'error'
        ? ASK_AGAIN_MS
        : livePriceUpdates && state.data?.some(isOpenPosition) === true && LOOK_AGAIN_MS,
  });
  const held = useMemo(
    () => (marketIds ? data?.filter(({ marketId }) => marketIds.includes(marketId)) : data) ?? NONE,
    [data, marketIds],
  );
  const { getPrice } = useLiveMarketPrices(
    livePriceUpdates ? held.filter(isOpenPosition).map(({ outcomeTokenId }) => outcomeTokenId) : [],
  );
  const positions = useMemo(() => held.map((position) => atLivePrice(position, getPrice)), [held, getPrice]);
  return { positions, isKnown: data !== undefined, isFetched, isFetching, isLoading, error, refetch };
}
