/*
 * Fetches the networks on mount and on request, and puts them in the Redux store. The hook returns
 * only the progress and the failure, so callers read the networks themselves from the store.
 */
import { useCallback, useEffect, useState } from 'react';
import { updateOnRampNetworks } from '~/actions/fiatOrders';
import { SDK } from '~/core/Ramps';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';
import { AppLogger } from '~/util/logger';

/** Loads and stores the networks supported by the aggregator, at once and whenever the returned function is called. */
export function useFetchRampNetworks(): [isLoading: boolean, error: unknown, fetchNetworks: () => Promise<void>] {
  const dispatch = useThunkDispatch();
  // Starts as true because the effect below fetches on mount.
  const [isLoading, setIsLoading] = useState(true);
  const [error, setError] = useState<unknown>();

  const fetchNetworks = useCallback(async () => {
    setError(undefined);
    setIsLoading(true);
    try {
      // A nullish answer is stored as an empty list, while a rejected request skips the dispatch.
      dispatch(updateOnRampNetworks((await SDK.getNetworks()) ?? []));
    } catch (failure) {
      setError(failure);
      AppLogger.error(failure, 'useFetchOnRampNetworks::getNetworks');
    } finally {
      setIsLoading(false);
    }
  }, [dispatch]);

  useEffect(() => {
    void fetchNetworks();
  }, [fetchNetworks]);
  return [isLoading, error, fetchNetworks];
}
