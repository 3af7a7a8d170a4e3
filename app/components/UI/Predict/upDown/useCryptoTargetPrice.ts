import type { CryptoTargetPriceParams } from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { predictCryptoTargetPriceOptions } from '../queries/predictQueries';

const ASK_AGAIN_MS = 5000;

/** The price of a coin at the start of a market's period. Cached once it is known. */
export function useCryptoTargetPrice({
  enabled = true,
  eventId = '',
  ...params
}: CryptoTargetPriceParams & { enabled?: boolean }) {
  return useQuery({
    ...predictCryptoTargetPriceOptions({ eventId, ...params }),
    enabled: enabled && eventId !== '',
    // The venue publishes the price shortly after the period has begun.
    refetchInterval: ({ state }) => state.data === undefined && ASK_AGAIN_MS,
  });
}
