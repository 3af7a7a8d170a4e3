import type { TraceAttributes } from '@nembra/controller-host';
import type { Hex, Json } from '@nembra/primitives';

/** Addresses of the venue's services, without a trailing slash. */
export type PolymarketEndpoints = {
  /** Events, teams, tags and search. */
  GAMMA_API_ENDPOINT: string;
  /** Order books, prices and orders. */
  CLOB_ENDPOINT: string;
  /** Accepts signed orders and transactions of trading wallets. */
  CLOB_RELAYER: string;
  /** Positions, activity and profit. */
  DATA_API_ENDPOINT: string;
  /** The next three are complete addresses, to which no path is added. */
  GEOBLOCK_API_ENDPOINT: string;
  CRYPTO_PRICE_ENDPOINT: string;
  HOMEPAGE_CAROUSEL_ENDPOINT: string;
  /** Sockets. */
  SPORTS_WS_ENDPOINT: string;
  MARKET_WS_ENDPOINT: string;
  RTDS_WS_ENDPOINT: string;
};

/** What is reported with a failure. It must contain no secrets. */
export type PredictErrorContext = {
  tags: { feature: string; provider?: string };
  context: { name: string; data: Record<string, unknown> };
};

export type PredictTracer = {
  trace(request: { name: string; op: string; id: string; tags: TraceAttributes; data?: Record<string, unknown> }): void;
  endTrace(request: { name: string; id: string; data: TraceAttributes }): void;
};

/** `event` is an entry of the wallet's table of events. */
export type PredictTrackedEvent = {
  event:
    | 'ASSET_VIEWED'
    | 'PREDICT_ACTIVITY_VIEWED'
    | 'PREDICT_BETSLIP_DISMISSED'
    | 'PREDICT_FEED_FILTER_CHANGED'
    | 'PREDICT_FEED_VIEWED'
    | 'PREDICT_GEO_BLOCKED_TRIGGERED'
    | 'PREDICT_HOME_SECTION_INTERACTION'
    | 'PREDICT_MARKET_DETAILS_OPENED'
    | 'PREDICT_POSITION_VIEWED'
    | 'PREDICT_TRADE_TRANSACTION'
    | 'TRADE_CONSIDERED';
  properties: Record<string, Json>;
  sensitiveProperties?: Record<string, Json>;
};

/** What the app provides to the controller. */
export type PredictPlatform = {
  endpoints: PolymarketEndpoints;
  /** False while basic functionality is off. */
  isAllowed(): boolean;
  tracer: PredictTracer;
  trackEvent(event: PredictTrackedEvent): void;
  /** 32 bytes that tell the venue which app an order comes from. Without them no order can be placed. */
  builderCode?: Hex;
  reportError(error: Error, context: PredictErrorContext): void;
};
