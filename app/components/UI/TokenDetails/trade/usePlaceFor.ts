/*
 * Reads the location from the store and starts a lookup when it is needed and allowed. The
 * lookup's own result is ignored, so a new location reaches the caller only through the store.
 */
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { isRestrictedSomewhere } from '~/components/UI/TokenSecurity';
import { EngineHolder } from '~/core/Engine/holder';
import { selectIsOffline } from '~/selectors/connectivityController';
import { getDetectedGeolocation } from '~/selectors/geolocationController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { Token } from '../useToken';

/** The user's location. When it is unknown and the token is restricted somewhere, it is looked up again. */
export function usePlaceFor(token: Token): string | undefined {
  const place = useSelector(getDetectedGeolocation);
  const isOffline = useSelector(selectIsOffline);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isMissing = place === undefined && isRestrictedSomewhere(token) && mayAsk && !isOffline;
  useEffect(() => {
    // Runs when `isMissing` turns true. After a failure the place stays undefined and nothing is
    // retried until the flag changes, for example by going offline and online again.
    if (isMissing) EngineHolder.context.GeolocationController.getGeolocation().catch(() => undefined);
  }, [isMissing]);
  return place;
}
