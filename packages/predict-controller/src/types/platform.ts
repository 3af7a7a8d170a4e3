import type { TraceAttributes } from '@nembra/controller-host';
import type { Hex, Json } from '@nembra/primitives';

/** Addresses of the venue's services, without a slash at the end. */
export type PolymarketEndpoints = {
  /** Events, teams, tags and search. */
  GAMMA_API_ENDPOINT: string;
  /** Books, prices and orders. */
  CLOB_ENDPOINT: string;
  /** Takes signed orders and transactions of trading wallets. */
  CLOB_RELAYER: string;
  /** Positions, activity and profit. */
  DATA_API_ENDPOINT: string;
  /** These three are asked as they stand. */
  GEOBLOCK_API_ENDPOINT: string;
  CRYPTO_PRICE_ENDPOINT: string;
  HOMEPAGE_CAROUSEL_ENDPOINT: string;
  /** Sockets. */
  SPORTS_WS_ENDPOINT: string;
  MARKET_WS_ENDPOINT: string;
  RTDS_WS_ENDPOINT: string;
};

/** What a failure is reported with. Nothing secret belongs here. */
export type PredictErrorContext = {
  tags: { feature: string; provider?: string };
  context: { name: string; data: Record<string, unknown> };
};

export type PredictTracer = {
  trace(request: { name: string; op: string; id: string; tags: TraceAttributes; data?: Record<string, unknown> }): void;
  endTrace(request: { name: string; id: string; data: TraceAttributes }): void;
};

/** `event` is a member of the table of the wallet's events. */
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

/** What the app lends to the controller. */
export type PredictPlatform = {
  endpoints: PolymarketEndpoints;
  /** Whether the user lets the wallet ask services at all. */
  isAllowed(): boolean;
  tracer: PredictTracer;
  trackEvent(event: PredictTrackedEvent): void;
  /** 32 bytes by which the venue knows whose orders they are. Without it none can be placed. */
  builderCode?: Hex;
  reportError(error: Error, context: PredictErrorContext): void;
};
