import { createCacheKey, type RequestState, RequestStatus } from './requestCache';
import type { RampsControllerState } from './types';

type RequestView<Data> = { data: Data | null; isFetching: boolean; error: string | null; errorKey?: string };

const NOTHING = Object.freeze({ data: null, isFetching: false, error: null });

/** Creates a selector for one cached request. It returns the same object until the entry changes. */
export function createRequestSelector<RootState, Data = unknown>(
  getState: (rootState: RootState) => RampsControllerState | undefined,
  method: string,
  params: readonly unknown[],
): (rootState: RootState) => RequestView<Data> {
  const key = createCacheKey(method, params);
  let lastEntry: RequestState | undefined;
  let lastView: RequestView<Data> = NOTHING;
  return (rootState) => {
    const entry = getState(rootState)?.requests[key];
    if (entry !== lastEntry) {
      lastEntry = entry;
      lastView = entry ? view<Data>(entry) : NOTHING;
    }
    return lastView;
  };
}

function view<Data>({ data, status, error, errorKey }: RequestState): RequestView<Data> {
  const seen = { data: (data ?? null) as Data | null, isFetching: status === RequestStatus.LOADING, error };
  return errorKey ? { ...seen, errorKey } : seen;
}
