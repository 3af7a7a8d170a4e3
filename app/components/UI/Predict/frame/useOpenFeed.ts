/*
 * Gives components a callback that opens a feed through the predictions root, so it does not
 * depend on the caller's own stack. It stays the same function as long as `navigate` does.
 */
import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { PredictFeedParams } from './usePredictNavigation';

const { PREDICT } = RouteNames;

/** Returns a function that opens a feed. */
export function useOpenFeed() {
  const { navigate } = useNavigation<NavigationReference>();
  return useCallback(
    (params: PredictFeedParams) => navigate(PREDICT.ROOT, { screen: PREDICT.FEED, params }),
    [navigate],
  );
}
