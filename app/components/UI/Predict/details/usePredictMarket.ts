import { ensureError, PREDICT_CONSTANTS } from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { AppLogger } from '~/util/logger';
import { predictMarketOptions } from '../queries/predictQueries';

/** One market as the venue has it now. */
export function usePredictMarket({ id, enabled = true }: { id: string; enabled?: boolean }) {
  const query = useQuery({ ...predictMarketOptions({ marketId: id }), enabled: enabled && id !== '' });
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
