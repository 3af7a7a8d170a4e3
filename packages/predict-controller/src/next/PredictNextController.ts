/*
 * Answers three messenger actions with data of a venue: its status, a page of a feed and a single
 * event. Each method takes its key and stale time from marketDataQueries and hands them to the
 * base service with a function that makes the request. Those functions meet in one private method,
 * which adds the client version, measures the request and validates the answer. The actions can be
 * called only after `initialize` has registered them.
 */
import {
  type ActionsOf,
  BaseDataService,
  type DataServiceInvalidateQueriesAction,
  type Messenger,
  type TraceAttributes,
} from '@nembra/controller-host';
import * as v from 'valibot';
import { marketDataQueries, type NextFeedParams } from './marketDataQueries';
import {
  type NextVenueEvent,
  NextVenueEventSchema,
  type NextVenueFeedPage,
  NextVenueFeedPageSchema,
  type NextVenueStatus,
  NextVenueStatusSchema,
} from './records';

const serviceName = 'PredictMarketDataService';
/**
 * This list drives the registered handlers, the action types and the allowed trace names, so a new
 * method has to be added here and to TRACE_NAMES.
 */
const METHODS = ['getVenueStatus', 'getFeed', 'getEvent'] as const;
const TRACE_NAMES = {
  getVenueStatus: 'Predict Next Get Venue Status',
  getFeed: 'Predict Next Get Feed',
  getEvent: 'Predict Next Get Event',
} as const;

/** The `feature` of everything that is measured for the second venue. */
export const PREDICT_NEXT_FEATURE_NAME = 'PredictNext';

export type PredictMarketDataServiceActions =
  | DataServiceInvalidateQueriesAction<typeof serviceName>
  | ActionsOf<typeof serviceName, PredictNextController, (typeof METHODS)[number]>;
export type PredictNextControllerMessenger = Messenger<typeof serviceName, PredictMarketDataServiceActions>;

/** Runs an operation and measures it; its errors are passed on. */
export type WithPredictNextTrace = <Result>(
  options: {
    method: string;
    name: string;
    op: string;
    tags?: TraceAttributes;
    data?: Record<string, unknown>;
    /**
     * Derives attributes for the trace from the result; the controller itself does not pass it.
     */
    resultData?(result: Result): TraceAttributes;
  },
  operation: () => Promise<Result>,
) => Promise<Result>;

export type PredictNextControllerOptions = {
  messenger: PredictNextControllerMessenger;
  baseUrl: string;
  clientVersion: string;
  withTrace: WithPredictNextTrace;
};

/** Reads the markets of the second venue, where nothing can be bought. */
export class PredictNextController extends BaseDataService<typeof serviceName, PredictNextControllerMessenger> {
  readonly #clientVersion: string;
  readonly #withTrace: WithPredictNextTrace;

  constructor({ messenger, baseUrl, clientVersion, withTrace }: PredictNextControllerOptions) {
    super({ name: serviceName, messenger, baseUrl });
    this.#clientVersion = clientVersion;
    this.#withTrace = withTrace;
  }

  /** Registers its actions; before that, calls fail. */
  async initialize(): Promise<void> {
    this.messenger.registerMethodActionHandlers(this, METHODS);
  }

  getVenueStatus(venue: string): Promise<NextVenueStatus> {
    const { queryKey, staleTime } = marketDataQueries.getVenueStatus(venue);
    return this.fetchQuery({
      queryKey,
      staleTime,
      queryFn: () => this.#ask('getVenueStatus', pathOf(venue), NextVenueStatusSchema),
    });
  }

  /** A page of a feed; `cursor` is the `nextCursor` of the previous page. */
  getFeed(venue: string, feedId: string, params: NextFeedParams = {}, cursor?: string): Promise<NextVenueFeedPage> {
    // The cursor is not part of the key. It goes to fetchInfiniteQuery separately, so the pages of
    // one feed with equal params share a key.
    const { queryKey, staleTime } = marketDataQueries.getFeed(venue, feedId, params);
    const queryFn = ({ pageParam }: { pageParam: string | undefined }) => {
      const texts = Object.entries(params).map(([name, value]) => [name, String(value)]);
      // Params `{ limit: 20 }` with cursor `abc` give `limit=20&cursor=abc`. An undefined or empty
      // cursor is left out, which asks for the first page.
      const query = new URLSearchParams([...texts, ...(pageParam ? [['cursor', pageParam]] : [])]);
      return this.#ask('getFeed', `${pathOf(venue, 'feeds', feedId)}?${query}`, NextVenueFeedPageSchema);
    };
    return this.fetchInfiniteQuery({ queryKey, staleTime, queryFn }, cursor);
  }

  getEvent(venue: string, eventId: string): Promise<NextVenueEvent> {
    const { queryKey, staleTime } = marketDataQueries.getEvent(venue, eventId);
    const path = pathOf(venue, 'events', eventId);
    return this.fetchQuery({ queryKey, staleTime, queryFn: () => this.#ask('getEvent', path, NextVenueEventSchema) });
  }

  /**
   * Rejects when the request fails or the answer does not fit the schema, so callers get validated
   * data or an error.
   */
  async #ask<Answer>(
    method: (typeof METHODS)[number],
    path: string,
    schema: v.GenericSchema<unknown, Answer>,
  ): Promise<Answer> {
    const headers = { 'X-Client-Version': this.#clientVersion };
    // Parsing happens inside the traced operation, so an answer of the wrong shape counts as a
    // failure of that operation too.
    return this.#withTrace({ method, name: TRACE_NAMES[method], op: 'predict.data.fetch' }, async () =>
      v.parse(schema, await this.getJson(path, { headers, timeoutMs: 10_000 })),
    );
  }
}

/**
 * Each part is encoded on its own, so an id such as `a/b` becomes `a%2Fb` and stays one path
 * segment.
 */
const pathOf = (...parts: string[]) => `/v1/venues/${parts.map(encodeURIComponent).join('/')}`;
