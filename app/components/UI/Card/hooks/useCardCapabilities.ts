import type { CardCapabilities } from '@nembra/card-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectCardActiveProviderId, selectCardUserLocation } from '~/selectors/cardController';

/** Returns what the issuer of the user's card offers, or null if there is no issuer. */
export function useCardCapabilities(): CardCapabilities | null {
  const providerId = useSelector(selectCardActiveProviderId);
  const location = useSelector(selectCardUserLocation);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the controller's answer depends on the location.
  return useMemo(
    () => (providerId && EngineHolder.isRunning ? EngineHolder.context.CardController.getCapabilities() : null),
    [providerId, location],
  );
}
