import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

/** Leads whoever wants to pay from the money account to a card, or to the link with the one they have. */
export function useCardLink(): () => void {
  const { navigate } = useNavigation<NavigationReference>();
  return useCallback(() => navigate(RouteNames.CARD.ROOT), [navigate]);
}
