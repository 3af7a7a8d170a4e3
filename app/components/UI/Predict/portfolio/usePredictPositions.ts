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

/** A position at what its shares would bring now. */
function atLivePrice(
  position: PredictPositionRecord,
  getPrice: (tokenId: string) => MarketPriceUpdate | undefined,
): PredictPositionRecord {
  const bid = isOpenPosition(position) ? getPrice(position.outcomeTokenId)?.bestBid : undefined;
  return isValidPrice(bid) ? { ...position, price: bid, currentValue: position.size * bid } : position;
}

/** A market may be decided while somebody looks, and nothing tells of it. */
const LOOK_AGAIN_MS = 30_000;

/** What the selected account has bet on; of some markets alone where they are named. */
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
  const { data, isFetched, isLoading, error, refetch } = useQuery({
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
  return { positions, isKnown: data !== undefined, isFetched, isLoading, error, refetch };
}
