/*
 * Turns method calls into authenticated HTTP requests and checks the JSON answers against schemas
 * before handing them on. Reads of the leaderboard, traders and positions go through `fetchQuery`
 * under a key made from their arguments, while the feed, the followed traders and the writes go
 * straight to `policy.execute`. Calls that expect data end in `#read`, the others in `#post`. Both
 * use `#ask`, which gets a token and turns HTTP failures into `SocialServiceError`. `mayPass` then
 * decides from that error's status whether a retry makes sense.
 */
import {
  type ActionsOf,
  BaseDataService,
  type DataServiceInvalidateQueriesAction,
  type FetchFunction,
  HttpError,
  type Messenger,
  type RequestOptions,
  type ServicePolicyOptions,
} from '@nembra/controller-host';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import * as v from 'valibot';
import { SocialServiceError, type SocialServiceErrorCode } from './errors';
import {
  type FeedPage,
  FeedSchema,
  FollowersSchema,
  type Following,
  FollowingSchema,
  FollowResultSchema,
  LeaderboardSchema,
  type Position,
  PositionSchema,
  PositionsSchema,
  type TraderProfile,
  TraderProfileSchema,
} from './schemas';

export const socialServiceName = 'SocialService';

export type LeaderboardQuery = { sort?: string; chains?: readonly string[]; limit?: number };
export type TraderReference = { addressOrId: string };
/**
 * `fetchOpenPositions` does not read `sort`; only the closed positions are sorted by it.
 */
export type PositionsQuery = TraderReference & { chain?: string; sort?: string; limit?: number; page?: number };
export type FeedQuery = {
  scope?: string;
  chains?: readonly string[];
  limit?: number;
  olderThan?: string;
  newerThan?: string;
};
/**
 * The same list travels in two ways: as a JSON body for a follow, and as repeated query parameters
 * for an unfollow.
 */
export type FollowTargets = { targets: readonly string[] };

export type SocialServiceMethods = {
  fetchLeaderboard(query?: LeaderboardQuery): Promise<v.InferOutput<typeof LeaderboardSchema>>;
  fetchTraderProfile(trader: TraderReference): Promise<TraderProfile>;
  fetchOpenPositions(query: PositionsQuery): Promise<{ positions: Position[] }>;
  fetchClosedPositions(query: PositionsQuery): Promise<{ positions: Position[] }>;
  fetchFollowers(trader: TraderReference): Promise<v.InferOutput<typeof FollowersSchema>>;
  fetchPositionById(position: { positionId: string }): Promise<Position>;
  /** The cursor can also be a second argument, as the screens' paged queries pass it. */
  fetchFeed(query?: FeedQuery, olderThan?: string): Promise<FeedPage>;
  fetchFollowing(): Promise<Following>;
  follow(targets: FollowTargets): Promise<v.InferOutput<typeof FollowResultSchema>>;
  unfollow(targets: FollowTargets): Promise<v.InferOutput<typeof FollowResultSchema>>;
  optOutOfLeaderboard(): Promise<void>;
  optInToLeaderboard(): Promise<void>;
  refreshNotificationPreferencesCache(): Promise<void>;
};

export type SocialServiceActions =
  | ActionsOf<typeof socialServiceName, SocialServiceMethods>
  | DataServiceInvalidateQueriesAction<typeof socialServiceName>;

export type SocialServiceMessenger = Messenger<
  typeof socialServiceName,
  SocialServiceActions | Extract<AuthenticationControllerActions, { type: 'AuthenticationController:getBearerToken' }>
>;

export type SocialServiceOptions = {
  messenger: SocialServiceMessenger;
  baseUrl: string;
  fetchFunction?: FetchFunction;
  policyOptions?: ServicePolicyOptions;
};

/**
 * An undefined value is left out by `toQuery`, so methods can pass optional fields on without
 * checking them.
 */
type Parameters = Record<string, string | number | readonly string[] | undefined>;
/**
 * Ids in `path` must already be encoded, since `#read` only checks its segments. Without a
 * `version` the request goes to `/v1`.
 */
type Request = { path: string; version?: 1 | 2; query?: Parameters; options?: RequestOptions; failure: Failure };
/**
 * `failed` is for a request that was refused, `invalid` for an answer that does not fit its
 * schema.
 */
type Failure = { failed: SocialServiceErrorCode; invalid: SocialServiceErrorCode };

/**
 * Builds both codes from one name: `FOLLOW` gives `FOLLOW_FAILED` and `FOLLOW_INVALID_RESPONSE`.
 * The casts hide a misspelt name from the compiler, and its error would have no message, so a new
 * name needs both entries in `SocialServiceErrorMessage`.
 */
const failureOf = (name: string): Failure => ({
  failed: `${name}_FAILED` as SocialServiceErrorCode,
  invalid: `${name}_INVALID_RESPONSE` as SocialServiceErrorCode,
});

/** Sends requests to the social trading back end, as the signed-in profile. */
export class SocialService
  extends BaseDataService<typeof socialServiceName, SocialServiceMessenger>
  implements SocialServiceMethods
{
  /**
   * `policyOptions` must follow the spread of `options`, which would otherwise replace it whole.
   * The caller's own policy options are merged in last, so passing only `backoffMs` keeps both
   * defaults, and passing a default's name overrides it.
   */
  constructor(options: SocialServiceOptions) {
    super({
      name: socialServiceName,
      ...options,
      // Every request comes from an action of the user, so it is always sent, however many have failed.
      policyOptions: {
        retryFilterPolicy: mayPass,
        maxConsecutiveFailures: Number.POSITIVE_INFINITY,
        ...options.policyOptions,
      },
    });
    // These names become actions such as `SocialService:follow`, through which the controller
    // calls the service. A new method has to be added here as well as to `SocialServiceMethods`.
    options.messenger.registerMethodActionHandlers(this, [
      'fetchLeaderboard',
      'fetchTraderProfile',
      'fetchOpenPositions',
      'fetchClosedPositions',
      'fetchFollowers',
      'fetchPositionById',
      'fetchFeed',
      'fetchFollowing',
      'follow',
      'unfollow',
      'optOutOfLeaderboard',
      'optInToLeaderboard',
      'refreshNotificationPreferencesCache',
    ]);
  }

  /**
   * The whole query is part of the key, so different filters do not share a result. A missing
   * query becomes null, which JSON can represent, unlike undefined.
   */
  fetchLeaderboard(query?: LeaderboardQuery) {
    const { sort, chains, limit } = query ?? {};
    return this.fetchQuery({
      queryKey: [`${socialServiceName}:fetchLeaderboard`, query ?? null],
      queryFn: () =>
        this.#read(LeaderboardSchema, {
          path: '/leaderboard',
          query: { sort, chains, limit },
          failure: failureOf('FETCH_LEADERBOARD'),
        }),
    });
  }

  /**
   * The key holds the id as given, the path its encoded form. A slash in an id becomes `%2F`, so
   * the id stays within one segment.
   */
  fetchTraderProfile({ addressOrId }: TraderReference) {
    return this.fetchQuery({
      queryKey: [`${socialServiceName}:fetchTraderProfile`, addressOrId],
      queryFn: () =>
        this.#read(TraderProfileSchema, {
          path: `/traders/${encodeURIComponent(addressOrId)}/profile`,
          failure: failureOf('FETCH_TRADER_PROFILE'),
        }),
    });
  }

  /**
   * The only request to version 2 of the back end, though its answer must fit the same schema as
   * the closed positions. The fixed null in the key stands where the closed positions have `sort`,
   * so both keys have the same layout.
   */
  fetchOpenPositions({ addressOrId, chain, limit, page }: PositionsQuery) {
    return this.fetchQuery({
      queryKey: [
        `${socialServiceName}:fetchOpenPositions`,
        addressOrId,
        chain ?? null,
        null,
        limit ?? null,
        page ?? null,
      ],
      queryFn: () =>
        this.#read(PositionsSchema, {
          version: 2,
          path: `/traders/${encodeURIComponent(addressOrId)}/positions/open`,
          query: { chain, limit, page },
          failure: failureOf('FETCH_OPEN_POSITIONS'),
        }),
    });
  }

  /**
   * Omitted options keep their place in the key as null. A limit of 2 without a page ends in 2,
   * null, and page 2 without a limit ends in null, 2, so the two cannot be mistaken for each
   * other.
   */
  fetchClosedPositions({ addressOrId, chain, sort, limit, page }: PositionsQuery) {
    return this.fetchQuery({
      queryKey: [
        `${socialServiceName}:fetchClosedPositions`,
        addressOrId,
        chain ?? null,
        sort ?? null,
        limit ?? null,
        page ?? null,
      ],
      queryFn: () =>
        this.#read(PositionsSchema, {
          path: `/traders/${encodeURIComponent(addressOrId)}/positions/closed`,
          query: { chain, sort, limit, page },
          failure: failureOf('FETCH_CLOSED_POSITIONS'),
        }),
    });
  }

  /**
   * The schema skips followers that it cannot read, so the result can be shorter than the list
   * that was sent.
   */
  fetchFollowers({ addressOrId }: TraderReference) {
    return this.fetchQuery({
      queryKey: [`${socialServiceName}:fetchFollowers`, addressOrId],
      queryFn: () =>
        this.#read(FollowersSchema, {
          path: `/traders/${encodeURIComponent(addressOrId)}/followers`,
          failure: failureOf('FETCH_FOLLOWERS'),
        }),
    });
  }

  /**
   * The answer is the position itself, not a list, so one invalid required field rejects the whole
   * call.
   */
  fetchPositionById({ positionId }: { positionId: string }) {
    return this.fetchQuery({
      queryKey: [`${socialServiceName}:fetchPositionById`, positionId],
      queryFn: () =>
        this.#read(PositionSchema, {
          path: `/traders/position/${encodeURIComponent(positionId)}`,
          failure: failureOf('FETCH_POSITION_BY_ID'),
        }),
    });
  }

  // The user's own data is not cached: the next wallet could otherwise join a request that is still running.
  fetchFeed(query?: FeedQuery, cursor?: string) {
    // The second argument counts only if the query has no `olderThan` of its own. `fetchFeed({
    // limit: 20 }, 'c1')` asks for `limit=20&olderThan=c1`, and without either cursor the
    // parameter is left out.
    const { scope, chains, limit, olderThan = cursor, newerThan } = query ?? {};
    return this.policy.execute(() =>
      this.#read(FeedSchema, {
        path: '/feed',
        query: { scope, chains, limit, olderThan, newerThan },
        failure: failureOf('FETCH_FEED'),
      }),
    );
  }

  /**
   * Each call asks the back end anew. The controller needs this after a failed follow or unfollow,
   * when it reads the list to learn whether the choice was stored after all: an earlier list could
   * not tell.
   */
  fetchFollowing() {
    return this.policy.execute(() =>
      this.#read(FollowingSchema, { path: '/users/me/following', failure: failureOf('FETCH_FOLLOWING') }),
    );
  }

  // Writes are not cached. The cache would merge equal requests, and follow, unfollow, follow would end unfollowed.

  follow({ targets }: FollowTargets) {
    // The policy may repeat this request after a failure. PUT is idempotent in HTTP, so sending
    // the same targets twice asks for the same result as sending them once.
    return this.policy.execute(() =>
      this.#read(FollowResultSchema, {
        path: '/users/me/follows',
        options: {
          method: 'PUT',
          headers: { 'Content-Type': 'application/json' },
          body: JSON.stringify({ targets }),
        },
        failure: failureOf('FOLLOW'),
      }),
    );
  }

  /**
   * The targets go into the query, not into a body: `['a', 'b']` is sent as
   * `?targets=a&targets=b`.
   */
  unfollow({ targets }: FollowTargets) {
    return this.policy.execute(() =>
      this.#read(FollowResultSchema, {
        path: '/users/me/follows',
        query: { targets },
        options: { method: 'DELETE' },
        failure: failureOf('UNFOLLOW'),
      }),
    );
  }

  /**
   * The full error code is given here, not built by `failureOf`: the answer is not checked against
   * a schema, so there is no code for an invalid one.
   */
  optOutOfLeaderboard(): Promise<void> {
    return this.#post('/leaderboard/opt-out', 'LEADERBOARD_OPT_OUT_FAILED');
  }

  /**
   * The controller changes `isOnLeaderboard` only once this has resolved, so a rejection leaves
   * the stored value as it was.
   */
  optInToLeaderboard(): Promise<void> {
    return this.#post('/leaderboard/opt-in', 'LEADERBOARD_OPT_IN_FAILED');
  }

  refreshNotificationPreferencesCache(): Promise<void> {
    return this.#post('/notifications/preferences/cache-refresh', 'NOTIFICATION_PREFERENCES_CACHE_REFRESH_FAILED');
  }

  /**
   * Checks the path before asking for a token, then sends the request, then validates the answer.
   * The callers wrap it in a query or in the policy.
   */
  async #read<Schema extends v.GenericSchema>(
    schema: Schema,
    { path, version = 1, query = {}, options, failure }: Request,
  ): Promise<v.InferOutput<Schema>> {
    // Ids can come from links. A segment of only dots would change the path, even if it is encoded, and no trader has
    // such an id.
    if (path.split('/').some((step) => /^\.{1,2}$/.test(step))) throw new SocialServiceError(failure.failed, 404);
    // `headers` has to come after the spread of `options` and merge both sets. Otherwise the
    // `Content-Type` of a follow would replace the authorization.
    const body = await this.#ask(failure.failed, async (headers) =>
      this.getJson(`/v${version}${path}${toQuery(query)}`, {
        ...options,
        headers: { ...headers, ...options?.headers },
      }),
    );
    // Callers get the schema's output, not the raw body: unusable details are gone and defaults
    // are filled in. An invalid answer gives an error without a status, which `mayPass` does not
    // retry.
    const result = v.safeParse(schema, body);
    if (!result.success) throw new SocialServiceError(failure.invalid);
    return result.output;
  }

  /**
   * Skips the path check of `#read`, which is enough for the fixed paths passed here. A path with
   * an id in it would need that check.
   */
  #post(path: string, failure: SocialServiceErrorCode): Promise<void> {
    return this.policy.execute(() =>
      this.#ask(failure, (headers) => this.send(`/v1${path}`, { method: 'POST', headers })),
    );
  }

  /** Throws without sending the request if there is no token. */
  async #ask<Result>(
    failure: SocialServiceErrorCode,
    request: (headers: Record<string, string>) => Promise<Result>,
  ): Promise<Result> {
    // Asked inside the policy, so a retry of a write uses a token fetched for that attempt. It
    // stays outside the `try`, so a failure to get a token keeps its own error.
    const token = await this.messenger.call('AuthenticationController:getBearerToken');
    try {
      // The `await` is needed: a promise returned without it would reject outside this `try`, and
      // the error would not be converted.
      return await request({ Authorization: `Bearer ${token}` });
    } catch (error) {
      // Only HTTP failures get a code and a status. Other errors, such as a lost connection, are
      // passed on unchanged.
      throw error instanceof HttpError ? new SocialServiceError(failure, error.httpStatus) : error;
    }
  }
}

/** Retry only if the service is in trouble: a refusal or an invalid answer would be the same again. */
function mayPass(error: unknown): boolean {
  // Errors without a code, such as a lost connection or a failed token request, may be gone at the
  // next attempt.
  if (!(error instanceof SocialServiceError)) return true;
  // 503 and 429 are retried. 404 is not, nor is an invalid answer, whose status is undefined.
  return error.status !== undefined && (error.status >= 500 || error.status === 429);
}

/**
 * Turns `{ chains: ['a', 'b'], sort: '', limit: 0 }` into `?chains=a&chains=b&limit=0`. Only the
 * values are encoded, so the names must be plain words.
 */
function toQuery(parameters: Parameters): string {
  const pairs = Object.entries(parameters).flatMap(([name, value]) => {
    // Undefined and the empty string mean that the option is not set, but 0 is a value and is
    // sent. An empty list adds nothing.
    const values = Array.isArray(value) ? value : value === undefined || value === '' ? [] : [value];
    return values.map((one) => `${name}=${encodeURIComponent(String(one))}`);
  });
  // Without any pair the question mark is left out too, so the path stays as it was.
  return pairs.length > 0 ? `?${pairs.join('&')}` : '';
}
