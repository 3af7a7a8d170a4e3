import {
  ensureError,
  PREDICT_CONSTANTS,
  type PredictMarketRecord,
  PredictMarketStatus,
} from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { AppLogger } from '~/util/logger';
import { predictMarketOptions } from '../queries/predictQueries';

const OFTEN_MS = 3_000;
const SELDOM_MS = 30_000;

/** An open market may close at any time; once its time is over it will at any moment. */
function getNextReadMs(market: PredictMarketRecord | null | undefined): number | false {
  if (market?.status !== PredictMarketStatus.OPEN) return false;
  const leftMs = Date.parse(market.endDate ?? '') - Date.now();
  return leftMs < SELDOM_MS ? Math.max(OFTEN_MS, leftMs + 500) : SELDOM_MS;
}

/** One market as the venue has it now. While it is looked at, its closing shows by itself. */
export function usePredictMarket({
  id,
  enabled = true,
  isWatched = false,
}: {
  id: string;
  enabled?: boolean;
  isWatched?: boolean;
}) {
  const query = useQuery({
    ...predictMarketOptions({ marketId: id }),
    enabled: enabled && id !== '',
    refetchInterval: ({ state }) => isWatched && getNextReadMs(state.data),
  });
  const { error } = query;
  useEffect(() => {
    if (!error) return;
    AppLogger.error(ensureError(error), {
      tags: { feature: PREDICT_CONSTANTS.FEATURE_NAME, component: 'usePredictMarket' },
      context: {
        name: 'usePredictMarket',
        data: { method: 'queryFn', action: 'market_load', operation: 'data_fetching', marketId: id },
      },
    });
  }, [error, id]);
  return query;
}
