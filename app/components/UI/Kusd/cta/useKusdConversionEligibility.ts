/*
 * Joins the eligibility verdict with the country data behind it. The verdict has its own selector
 * and is returned even while loading, which lasts as long as the country is undefined; geolocation
 * is null in that time.
 */
import { useSelector } from 'react-redux';
import { selectKusdConversionBlockedCountries } from '~/selectors/featureFlagController/money';
import { selectDetectedCountry } from '~/selectors/geolocationController';
import { selectIsKusdConversionGeoEligible } from '~/selectors/kusd';

/** Whether conversions to kUSD are allowed in the user's country. */
export function useKusdConversionEligibility() {
  const country = useSelector(selectDetectedCountry);
  return {
    isEligible: useSelector(selectIsKusdConversionGeoEligible),
    isLoading: country === undefined,
    geolocation: country ?? null,
    blockedCountries: useSelector(selectKusdConversionBlockedCountries),
  };
}
