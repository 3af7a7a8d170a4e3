import { useCallback } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';
import { useTransactionMetadataRequest } from './useTransactionMetadataRequest';

export function useConfirmationMetricEvents() {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const { type, chainId } = useTransactionMetadataRequest() ?? {};
  const trackPageViewedEvent = useCallback(() => {
    const event = createEventBuilder(KestlyticsEvents.CONFIRMATION_SCREEN_VIEWED);
    trackEvent(event.addProperties({ transaction_type: type, chain_id: chainId }).build());
  }, [trackEvent, createEventBuilder, type, chainId]);
  return { trackPageViewedEvent };
}
