/*
 * Turns what screens pass in, with camelCase names, into events with snake_case properties and
 * hands them to the injected `trackEvent`. Simple events go through `#track`; feed and market
 * details views go through a table of mappers, which can split off sensitive properties, and may
 * be followed by a shared ASSET_VIEWED event. The class keeps no state besides its options, so its
 * methods can be called in any order.
 */
import type { Json } from '@nembra/primitives';
import { log } from '../polymarket/platform';
import type { PredictTrackedEvent } from '../types/platform';
import type { PredictEligibility } from '../types/state';
import { toEventProperties } from './toEventProperties';
import { type PredictDismissalMethod, PredictEventProperties, PredictEventValues } from './vocabulary';

/**
 * Undefined is allowed so that optional fields can be passed as they are; toEventProperties drops
 * them, but keeps null, false and 0.
 */
type Properties = Record<string, Json | undefined>;

/**
 * Without `analyticsProperties` the dismissal is not reported at all.
 */
export type BetslipDismissal = {
  analyticsProperties?: { marketId?: string; marketTitle?: string; marketCategory?: string; entryPoint?: string };
  dismissalMethod: PredictDismissalMethod;
  hadEnteredAmount: boolean;
  timeOnScreenMs: number;
  activeAbTests?: Json[];
};

/**
 * Field names become property names, so `feedId` is sent as feed_id. A field added here is
 * reported, logged and copied to ASSET_VIEWED unless `mapProperties` of `feedViewed` takes it out.
 */
export type FeedView = {
  sessionId?: string;
  feedTab?: string;
  feedId?: string;
  tabId?: string;
  filterId?: string;
  /** "focus" when the user returns to a feed that was already open. */
  trackingMode?: string;
  predictScreen?: string;
  predictComponent?: string;
  numPagesViewed?: number;
  sessionTime?: number;
  entryPoint?: string;
  isSessionEnd?: boolean;
  /**
   * This count and the next go into the sensitive properties; `hasClaimableWinnings` stays with
   * the ordinary ones.
   */
  openPositionsCount?: number;
  claimablePositionsCount?: number;
  hasClaimableWinnings?: boolean;
  portfolioModuleEnabled?: boolean;
};

export type MarketDetailsView = {
  marketId: string;
  marketTitle?: string;
  marketCategory?: string;
  marketTags?: string[];
  entryPoint?: string;
  predictFeedTab?: string;
  predictScreen?: string;
  marketDetailsViewed?: string;
  marketSlug?: string;
  gameId?: string;
  gameStartTime?: string;
  gameLeague?: string;
  gameStatus?: string;
  /**
   * Null is sent as null, whereas an undefined period is left out.
   */
  gamePeriod?: string | null;
  gameClock?: string | null;
  activeAbTests?: Json[];
};

/**
 * The index signature lets callers add further properties, which are passed on under their
 * converted names.
 */
export type PositionsView = Properties & { predictScreen?: string; predictFeedTab?: string };

type ConfiguredInputs = { feedViewed: FeedView; marketDetailsOpened: MarketDetailsView };
type ConfiguredEvent<Input> = {
  event: PredictTrackedEvent['event'];
  logLabel: string;
  /**
   * The result is logged and reused for ASSET_VIEWED, so nothing sensitive may be in it.
   */
  mapProperties(input: Input): Record<string, Json>;
  /**
   * The result goes into the event's own field and is neither logged nor copied to ASSET_VIEWED.
   */
  mapSensitiveProperties?(input: Input): Record<string, Json>;
};

/**
 * The mapped type demands an entry for each name in ConfiguredInputs and ties its mappers to the
 * matching input.
 */
export const PREDICT_ANALYTICS_EVENTS: {
  [Name in keyof ConfiguredInputs]: ConfiguredEvent<ConfiguredInputs[Name]>;
} = {
  feedViewed: {
    event: 'PREDICT_FEED_VIEWED',
    logLabel: '📊 [Analytics] PREDICT_FEED_VIEWED',
    // The number of positions is sensitive, and is reported apart from the screen.
    mapProperties: ({ openPositionsCount: _, claimablePositionsCount: __, ...view }) => toEventProperties(view),
    // A count of 0 is kept. If both counts are undefined the result is empty, and
    // trackConfiguredEvent omits the field.
    mapSensitiveProperties: ({ openPositionsCount, claimablePositionsCount }) =>
      toEventProperties({ openPositionsCount, claimablePositionsCount }),
  },
  marketDetailsOpened: {
    event: 'PREDICT_MARKET_DETAILS_OPENED',
    logLabel: '📊 [Analytics] PREDICT_MARKET_DETAILS_OPENED',
    // For a missing or empty list the `&&` yields undefined or 0, and spreading either adds
    // nothing.
    mapProperties: ({ activeAbTests, ...view }) =>
      toEventProperties({ ...view, ...(activeAbTests?.length && { activeAbTests }) }),
  },
};

export type PredictAnalyticsOptions = {
  /**
   * Called when a refusal is reported, not at construction, so the country is the one known at
   * that moment.
   */
  getEligibility(): PredictEligibility;
  trackEvent(event: PredictTrackedEvent): void;
};

/** Reports what users see and do in predictions. */
export class PredictAnalytics {
  constructor(readonly options: PredictAnalyticsOptions) {}

  trackTradeConsidered(): void {
    this.options.trackEvent({
      event: 'TRADE_CONSIDERED',
      properties: {
        [PredictEventProperties.TRADE_TYPE]: PredictEventValues.TRADE_TYPE.PREDICT,
        [PredictEventProperties.IMPLEMENTATION_TYPE]: PredictEventValues.IMPLEMENTATION_TYPE.NATIVE,
      },
    });
  }

  trackBetslipDismissed({ analyticsProperties, activeAbTests = [], ...dismissal }: BetslipDismissal): void {
    if (!analyticsProperties) return;
    const { marketId, marketTitle, marketCategory, entryPoint } = analyticsProperties;
    // Picking the four fields by name keeps other keys that the object may carry at run time out
    // of the report.
    const market = { marketId, marketTitle, marketCategory, entryPoint };
    const properties = toEventProperties({
      ...market,
      ...dismissal,
      ...(activeAbTests.length > 0 && { activeAbTests }),
    });
    log('📊 [Analytics] PREDICT_BETSLIP_DISMISSED', properties);
    this.options.trackEvent({ event: 'PREDICT_BETSLIP_DISMISSED', properties });
  }

  /** The history tab has events of its own; the other tabs show positions. */
  trackPositionsTabViewed({
    predictScreen = PredictEventValues.PREDICT_SCREEN.PREDICT_POSITIONS_SCREEN,
    predictFeedTab,
    ...view
  }: PositionsView): void {
    // `actionType` follows the spread, so it replaces one that the caller put into the view.
    const viewed = { ...view, actionType: PredictEventValues.ACTION_TYPE.VIEWED, predictScreen, predictFeedTab };
    if (predictFeedTab === PredictEventValues.PREDICT_FEED_TAB.HISTORY) {
      this.trackActivityViewed({ ...viewed, activityType: PredictEventValues.ACTIVITY_TYPE.ACTIVITY_LIST });
    } else this.trackPositionViewed(viewed);
  }

  /**
   * Called directly, this adds no default screen or action type; trackPositionsTabViewed fills
   * those in first.
   */
  trackActivityViewed(view: Properties): void {
    this.#track('PREDICT_ACTIVITY_VIEWED', view);
  }

  trackPositionViewed(view: Properties): void {
    this.#track('PREDICT_POSITION_VIEWED', view);
  }

  trackFeedViewed(view: FeedView): void {
    this.trackConfiguredEvent('feedViewed', view);
  }

  trackMarketDetailsOpened(view: MarketDetailsView): void {
    this.trackConfiguredEvent('marketDetailsOpened', view);
  }

  /**
   * Sends the configured event first and then, unless the user returned to an open feed,
   * ASSET_VIEWED with the same ordinary properties. Opening market details therefore gives two
   * events, and a feed with "focus" gives one.
   */
  trackConfiguredEvent<Name extends keyof ConfiguredInputs>(name: Name, input: ConfiguredInputs[Name]): void {
    // The mappers are taken off their entry and called without it, so they must not use `this`.
    const { event, logLabel, mapProperties, mapSensitiveProperties } = PREDICT_ANALYTICS_EVENTS[name];
    const properties = mapProperties(input);
    const sensitiveProperties = mapSensitiveProperties?.(input);
    log(logLabel, properties);
    this.options.trackEvent({
      event,
      properties,
      ...(sensitiveProperties && Object.keys(sensitiveProperties).length > 0 && { sensitiveProperties }),
    });
    // A user who returns to a feed has already been counted.
    if ('trackingMode' in input && input.trackingMode === 'focus') return;
    // VIEWED_PREDICTION is declared below the class; that works because it is read when the method
    // runs, after the module has loaded.
    this.options.trackEvent({ event: 'ASSET_VIEWED', properties: { ...properties, ...VIEWED_PREDICTION } });
  }

  /** Reports that the user was kept from an action because of their region. */
  trackGeoBlockTriggered({ attemptedAction }: { attemptedAction: string }): void {
    const { country } = this.options.getEligibility();
    this.#track('PREDICT_GEO_BLOCKED_TRIGGERED', { attemptedAction, country });
  }

  trackHomeSectionInteraction(interaction: { sectionId: string; actionType: string; entryPoint?: string }): void {
    this.#track('PREDICT_HOME_SECTION_INTERACTION', interaction);
  }

  trackFeedFilterChanged(change: {
    feedId: string;
    tabId?: string;
    filterId?: string;
    isDynamicFilter?: boolean;
    entryPoint?: string;
  }): void {
    this.#track('PREDICT_FEED_FILTER_CHANGED', change);
  }

  /**
   * Sends one event without logging it and without sensitive properties.
   */
  #track(event: PredictTrackedEvent['event'], properties: Properties): void {
    this.options.trackEvent({ event, properties: toEventProperties(properties) });
  }
}

/** Marks predictions in the event that all kinds of assets share. */
const VIEWED_PREDICTION = { [PredictEventProperties.TRADE_TYPE]: 'Predict' };
