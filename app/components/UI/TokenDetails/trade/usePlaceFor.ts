import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { isRestrictedSomewhere } from '~/components/UI/TokenSecurity';
import { EngineHolder } from '~/core/Engine/holder';
import { selectIsOffline } from '~/selectors/connectivityController';
import { getDetectedGeolocation } from '~/selectors/geolocationController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { Token } from '../useToken';

/** Where the user is. It is asked for again when it matters to the token and the start could not learn it. */
export function usePlaceFor(token: Token): string | undefined {
  const place = useSelector(getDetectedGeolocation);
  const isOffline = useSelector(selectIsOffline);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isMissing = place === undefined && isRestrictedSomewhere(token) && mayAsk && !isOffline;
  useEffect(() => {
    if (isMissing) EngineHolder.context.GeolocationController.getGeolocation().catch(() => undefined);
  }, [isMissing]);
  return place;
}
