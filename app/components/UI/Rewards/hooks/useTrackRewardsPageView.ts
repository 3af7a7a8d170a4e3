import { useEffect, useRef } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, useAnalytics } from '~/util/analytics';

type PageView = { page_type: string; campaign_id?: string | null; enabled?: boolean };

/** Reports each page and campaign that the calling screen shows, once each time it is opened. */
export function useTrackRewardsPageView(view: PageView): void {
  const { page_type, campaign_id, enabled = true } = view;
  const hasCampaign = 'campaign_id' in view;
  const { trackEvent } = useAnalytics();
  const lastReported = useRef<string>(undefined);
  useEffect(() => {
    const key = `${page_type}::${campaign_id ?? ''}`;
    if (!enabled || key === lastReported.current) return;
    const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.REWARDS_PAGE_VIEWED);
    trackEvent(event.addProperties({ page_type, ...(hasCampaign && { campaign_id }) }).build());
    lastReported.current = key;
  }, [page_type, campaign_id, hasCampaign, enabled, trackEvent]);
}
