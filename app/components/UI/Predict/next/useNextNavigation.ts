import type { NextVenueEvent } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { NEXT } = RouteNames.PREDICT;

export type NextFeedScreenParams = { feedScreenId: string; tabId?: string };
/** The title is shown until the event has loaded. */
export type NextEventParams = { venueId: string; eventId: string; title?: string };

/** Opens the screens of the second venue. */
export function useNextNavigation() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  return useMemo(
    () => ({
      goBack,
      openEvent: ({ venueId, id: eventId, title }: NextVenueEvent) => navigate(NEXT.EVENT, { venueId, eventId, title }),
      openFeed: (feedScreenId: string) => navigate(NEXT.FEED, { feedScreenId }),
    }),
    [navigate, goBack],
  );
}
