import type { Campaign } from '@nembra/rewards-controller';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { getDetectedGeolocation, selectGeolocationStatus } from '~/selectors/geolocationController';

type GeoRestriction = { isGeoRestricted: boolean; isGeoLoading: boolean };

/** Whether the campaign may be joined in the phone's country. */
export function useCampaignGeoRestriction(
  campaign: Pick<Campaign, 'excludedRegions'> | undefined,
  blockedCountries?: ReadonlySet<string>,
  isForced = false,
): GeoRestriction {
  const location = useSelector(getDetectedGeolocation);
  const status = useSelector(selectGeolocationStatus);
  const [hasFailed, setHasFailed] = useState(false);

  // The location is not looked up at the start, so this hook requests it.
  useEffect(() => {
    if (status !== 'idle') return;
    EngineHolder.controllerMessenger.call('GeolocationController:getGeolocation').catch(() => setHasFailed(true));
  }, [status]);

  const isLookedUp = hasFailed || (status !== undefined && status !== 'idle' && status !== 'loading');
  return getCampaignGeoRestriction({ campaign, location, isLookedUp, blockedCountries, isForced });
}

export function getCampaignGeoRestriction({
  campaign,
  location,
  isLookedUp,
  blockedCountries,
  isForced = false,
}: {
  campaign: Pick<Campaign, 'excludedRegions'> | undefined;
  location: string | undefined;
  isLookedUp: boolean;
  blockedCountries?: ReadonlySet<string>;
  isForced?: boolean;
}): GeoRestriction {
  if (isForced) return { isGeoRestricted: true, isGeoLoading: false };
  if (!campaign || !isLookedUp) return { isGeoRestricted: true, isGeoLoading: true };
  const region = location?.toUpperCase() ?? '';
  const [country = ''] = region.split('-');
  const isBlocked = blockedCountries && (!country || blockedCountries.has(country));
  const isExcluded = country
    ? campaign.excludedRegions.some((one) => one.toUpperCase() === (one.includes('-') ? region : country))
    : campaign.excludedRegions.length > 0;
  return { isGeoRestricted: isBlocked || isExcluded, isGeoLoading: false };
}
