import { ensureError, PREDICT_CONSTANTS, PredictMarketStatus } from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { AppLogger } from '~/util/logger';
import { predictMarketOptions } from '../queries/predictQueries';
import { getSettlingDelay } from '../queries/settling';

/** Reads a market. With `isWatched` it is polled, so that its end is noticed. */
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
    refetchInterval: ({ state: { data } }) =>
      isWatched && data?.status === PredictMarketStatus.OPEN && getSettlingDelay(Date.parse(data.endDate ?? '')),
  });
  const { error, isError } = query;
  const report = useEffectEvent(() => {
    AppLogger.error(ensureError(error), {
      tags: { feature: PREDICT_CONSTANTS.FEATURE_NAME, component: 'usePredictMarket' },
      context: {
        name: 'usePredictMarket',
        data: { method: 'queryFn', action: 'market_load', operation: 'data_fetching', marketId: id },
      },
    });
  });
  // An open market is polled, so a lasting failure is reported only once.
  useEffect(() => {
    if (isError) report();
  }, [isError]);
  return query;
}
