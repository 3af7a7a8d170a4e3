/*
 * Opens the positions screen inside the Predict navigator. The returned function stays the same
 * while navigate does, so it can be passed to memoized children.
 */
import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { PREDICT } = RouteNames;

/** Returns a function that opens the user's positions. */
export function useOpenPositions(): () => void {
  const { navigate } = useNavigation<NavigationReference>();
  return useCallback(() => navigate(PREDICT.ROOT, { screen: PREDICT.POSITIONS }), [navigate]);
}
