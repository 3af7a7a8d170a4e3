/*
 * Runs requests by key and records their loading, success and error states in the store it is
 * given. `execute` looks for a running request first, then for a cached answer, and only then
 * starts `#run`. The map of running requests is the shared state: `#run` removes its key at the
 * end, and `abort` removes it early, so that the next equal call starts afresh.
 */
import { withoutRequestDetails } from '@nembra/redaction';
import { getRampsErrorInfo } from './errors';
import {
  createErrorState,
  createLoadingState,
  createSuccessState,
  isCacheExpired,
  type RequestState,
} from './requestCache';

export type ResourceType = 'countries' | 'tokens' | 'providers' | 'paymentMethods';

export type ExecuteOptions = {
  forceRefresh?: boolean;
  /** The maximum age of a cached answer, in milliseconds. */
  ttl?: number;
  resourceType?: ResourceType;
  /** Whether the answer still matches the current selection. If absent, the resource's flags stay unchanged. */
  isResultCurrent?: () => boolean;
};

/**
 * `abort` and `#run` share this object. The mark is kept here because a newer request may already
 * be using the same key in the map.
 */
type InFlight = { answer: Promise<unknown>; resourceType?: ResourceType; isAborted: boolean };

/** The executor's storage. */
export type RequestStore = {
  ttl: number;
  readEntry(key: string): RequestState | undefined;
  writeEntry(key: string, entry: RequestState): void;
  removeEntry(key: string): void;
  setFlags(
    resource: ResourceType,
    flags: { isLoading: boolean; error?: string | null; errorKey?: string | null },
  ): void;
};

/** Fetches what is not cached. Equal calls share one request, and aborted ones store nothing. */
export class RequestExecutor {
  readonly #store: RequestStore;
  readonly #inFlight = new Map<string, InFlight>();

  constructor(store: RequestStore) {
    this.#store = store;
  }

  execute<Data>(key: string, fetch: () => Promise<Data>, options: ExecuteOptions = {}): Promise<Data> {
    // This comes before the look at `forceRefresh`, so a forced call joins a running request too.
    // The options of the joining call have no effect.
    const running = this.#inFlight.get(key);
    if (running) return running.answer as Promise<Data>;
    const entry = this.#store.readEntry(key);
    if (!options.forceRefresh && entry && !isCacheExpired(entry, options.ttl ?? this.#store.ttl)) {
      return Promise.resolve(entry.data as Data);
    }
    const request: InFlight = {
      answer: Promise.resolve(),
      resourceType: options.resourceType,
      isAborted: false,
    };
    // Must precede `#run`, which works synchronously up to its first `await`. If `fetch` throws at
    // once, `#run` has already deleted the key when it returns, and an entry added afterwards
    // would stay forever.
    this.#inFlight.set(key, request);
    const answer = this.#run(key, fetch, options, request);
    request.answer = answer;
    return answer;
  }

  /** Aborts the requests of these resources, or all. Their callers still get an answer. */
  abort(resourceTypes?: readonly ResourceType[]): void {
    for (const [key, request] of this.#inFlight) {
      const { resourceType } = request;
      // When a list is given, requests without a resource type are left running.
      if (resourceTypes && !(resourceType && resourceTypes.includes(resourceType))) continue;
      request.isAborted = true;
      this.#inFlight.delete(key);
      this.#store.removeEntry(key);
      if (resourceType) this.#store.setFlags(resourceType, { isLoading: false });
    }
  }

  async #run<Data>(
    key: string,
    fetch: () => Promise<Data>,
    { resourceType, isResultCurrent = () => true }: ExecuteOptions,
    request: InFlight,
  ): Promise<Data> {
    const loading = createLoadingState();
    this.#store.writeEntry(key, loading);
    if (resourceType && isResultCurrent()) this.#store.setFlags(resourceType, { isLoading: true, error: null });
    const end = (entry: RequestState, failure: { error?: string; errorKey?: string | null }) => {
      // After an abort, a late answer must not touch the store, where a newer request may have
      // written under the same key.
      if (request.isAborted) return;
      this.#inFlight.delete(key);
      this.#store.writeEntry(key, entry);
      if (!resourceType) return;
      // The request's own key is already gone, so only others count. If two token requests run
      // under different keys, the flag stays true until the second one ends. An outdated answer
      // still updates `isLoading`, but leaves the error alone.
      const isLoading = [...this.#inFlight.values()].some((other) => other.resourceType === resourceType);
      this.#store.setFlags(resourceType, isResultCurrent() ? { isLoading, ...failure } : { isLoading });
    };
    try {
      const data = await fetch();
      end(createSuccessState(data, loading.lastFetchedAt), {});
      return data;
    } catch (error) {
      const { message, errorKey } = getRampsErrorInfo(error);
      // The URL contains the user's wallet address.
      const text = withoutRequestDetails(message);
      end(createErrorState(text, loading.lastFetchedAt, errorKey), { error: text, errorKey });
      // The caller gets the original error, even after an abort; only the stored text is
      // shortened.
      throw error;
    }
  }
}
