import type { CryptoTargetPriceParams } from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { predictCryptoTargetPriceOptions } from '../queries/predictQueries';

const ASK_AGAIN_MS = 5000;

/** What a coin cost when the stretch of its market began. Once known it stays. */
export function useCryptoTargetPrice({
  enabled = true,
  eventId = '',
  ...params
}: CryptoTargetPriceParams & { enabled?: boolean }) {
  return useQuery({
    ...predictCryptoTargetPriceOptions({ eventId, ...params }),
    enabled: enabled && eventId !== '',
    // The venue tells it a moment after the stretch has begun.
    refetchInterval: ({ state }) => state.data === undefined && ASK_AGAIN_MS,
  });
}
