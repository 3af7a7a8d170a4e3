/*
 * Checks the events that PredictAnalytics emits, one table row per situation. A row names the
 * case, calls one method on a new instance and lists the events expected from it. Tracking is
 * replaced by pushing into an array, and eligibility by a fixed answer with country DE, so the
 * comparison covers the number, order and content of events.
 */
import { expect, it } from 'vitest';
import type { PredictTrackedEvent } from '../types/platform';
import { PredictAnalytics } from './PredictAnalytics';

const market = { marketId: '7', marketTitle: 'Rain?', marketCategory: 'weather', entryPoint: 'predict_feed' };
/**
 * Without `as const` the method would widen to string, which BetslipDismissal does not accept.
 */
const dismissal = { dismissalMethod: 'swipe', hadEnteredAmount: false, timeOnScreenMs: 900 } as const;
/**
 * There is no active_ab_tests here, because an empty list of tests is left out of the report.
 */
const dismissed = {
  market_id: '7',
  market_title: 'Rain?',
  market_category: 'weather',
  entry_point: 'predict_feed',
  dismissal_method: 'swipe',
  had_entered_amount: false,
  time_on_screen_ms: 900,
};

// The events are the full list for the call: a second event that should not be there, such as
// ASSET_VIEWED for a feed with "focus", fails the row.
it.each<[string, (analytics: PredictAnalytics) => void, PredictTrackedEvent[]]>([
  ['a sheet without a market', (analytics) => analytics.trackBetslipDismissed(dismissal), []],
  [
    'a sheet that is left, without empty tests',
    (analytics) => analytics.trackBetslipDismissed({ ...dismissal, analyticsProperties: market, activeAbTests: [] }),
    [{ event: 'PREDICT_BETSLIP_DISMISSED', properties: dismissed }],
  ],
  [
    'the history, which is a list of what happened',
    (analytics) => analytics.trackPositionsTabViewed({ predictFeedTab: 'history' }),
    [
      {
        event: 'PREDICT_ACTIVITY_VIEWED',
        properties: {
          action_type: 'viewed',
          predict_screen: 'predict_positions_screen',
          predict_feed_tab: 'history',
          activity_type: 'activity_list',
        },
      },
    ],
  ],
  [
    'a feed, which is an asset too, apart from what the account holds',
    (analytics) => analytics.trackFeedViewed({ feedId: 'sports', openPositionsCount: 3 }),
    [
      {
        event: 'PREDICT_FEED_VIEWED',
        properties: { feed_id: 'sports' },
        sensitiveProperties: { open_positions_count: 3 },
      },
      { event: 'ASSET_VIEWED', properties: { feed_id: 'sports', trade_type: 'Predict' } },
    ],
  ],
  [
    'a feed that was open before',
    (analytics) => analytics.trackFeedViewed({ feedId: 'sports', trackingMode: 'focus' }),
    [{ event: 'PREDICT_FEED_VIEWED', properties: { feed_id: 'sports', tracking_mode: 'focus' } }],
  ],
  [
    'a refusal, with the country',
    (analytics) => analytics.trackGeoBlockTriggered({ attemptedAction: 'deposit' }),
    [{ event: 'PREDICT_GEO_BLOCKED_TRIGGERED', properties: { attempted_action: 'deposit', country: 'DE' } }],
  ],
])('reports %s', (_, act, events) => {
  const tracked: PredictTrackedEvent[] = [];
  const getEligibility = () => ({ eligible: false, country: 'DE' });
  act(new PredictAnalytics({ getEligibility, trackEvent: (event) => tracked.push(event) }));
  // toEqual treats a key holding undefined like a missing key, so it does not tell the two apart.
  expect(tracked).toEqual(events);
});
