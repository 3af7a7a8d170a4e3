import { useCallback } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';
import {
  getWhatsHappeningEventProps,
  type TrackedItem,
  type WhatsHappeningInteractionType,
  type WhatsHappeningSource,
  type WhatsHappeningView,
} from './events';

export type TrackInteraction = (type: WhatsHappeningInteractionType, item: TrackedItem, index: number) => void;

export function useTrackInteraction(source: WhatsHappeningSource, view: WhatsHappeningView): TrackInteraction {
  const { trackEvent, createEventBuilder } = useAnalytics();
  return useCallback(
    (interaction_type, item, index) => {
      const properties = { ...getWhatsHappeningEventProps(item, index, source), interaction_type, view };
      trackEvent(createEventBuilder(KestlyticsEvents.WHATS_HAPPENING_INTERACTED).addProperties(properties).build());
    },
    [source, view, trackEvent, createEventBuilder],
  );
}
