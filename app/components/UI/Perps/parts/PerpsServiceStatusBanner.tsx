/*
 * Draws a warning for as long as the interruption flag in the store is set and nothing otherwise,
 * so screens can include it without a condition.
 */
import { BannerAlert } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPerpsServiceInterruptedFlag } from '~/selectors/featureFlagController/perps';

/** Shown while there is a known problem with perps. */
export function PerpsServiceStatusBanner() {
  if (!useSelector(selectPerpsServiceInterruptedFlag)) return null;
  return (
    <BannerAlert
      twClassName="mb-4"
      severity="warning"
      description={strings('perps.service_interrupted')}
      testID="perps-service-status-banner"
    />
  );
}
