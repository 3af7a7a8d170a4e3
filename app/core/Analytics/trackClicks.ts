import type { AnalyticsEventBuilder, AnalyticsProperties, AnalyticsTrackingEvent } from '~/util/analytics';
import { KestlyticsEvents } from './events';

type TrackEvent = (event: AnalyticsTrackingEvent) => void;
type CreateEventBuilder = typeof AnalyticsEventBuilder.createEventBuilder;

export function trackExternalLinkClicked(
  trackEvent: TrackEvent,
  createEventBuilder: CreateEventBuilder,
  properties: AnalyticsProperties,
): void {
  trackEvent(createEventBuilder(KestlyticsEvents.EXTERNAL_LINK_CLICKED).addProperties(properties).build());
}

/** Reports only the explorer's host: the rest of the link names the user's accounts and transactions. */
export function trackBlockExplorerLinkClicked(
  trackEvent: TrackEvent,
  createEventBuilder: CreateEventBuilder,
  { location, text, url }: { location: string; text: string; url?: string },
): void {
  trackExternalLinkClicked(trackEvent, createEventBuilder, {
    location,
    text,
    url_domain: getExternalLinkHostname(url),
  });
}

export function trackActionButtonClick(
  trackEvent: TrackEvent,
  createEventBuilder: CreateEventBuilder,
  properties: AnalyticsProperties,
): void {
  trackEvent(createEventBuilder(KestlyticsEvents.ACTION_BUTTON_CLICKED).addProperties(properties).build());
}

/** Returns the link's host name, or the link itself if it cannot be parsed. */
export function getExternalLinkHostname<Link extends string | undefined>(url: Link): Link | string {
  if (!url) return url;
  try {
    return new URL(/^[a-z][a-z\d+.-]*:\/\//i.test(url) ? url : `https://${url}`).hostname;
  } catch {
    return /^(?:https?:\/\/)?([^/?#:]+)/i.exec(url)?.[1] ?? url;
  }
}
