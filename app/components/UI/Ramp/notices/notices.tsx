import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import { openInMain } from '~/util/navigation/openInMain';
import { RampsInfoSheet } from './RampsInfoSheet';
import {
  ELIGIBILITY_FAILED_MODAL_TEST_IDS,
  RAMP_UNSUPPORTED_MODAL_TEST_IDS,
  RAMPS_SERVICE_DISRUPTION_MODAL_TEST_IDS,
} from './testIds';

const { MODAL, RAMP, SHEET } = RouteNames;

export const createRampUnsupportedModalNavigationDetails = createNavigationDetails(
  MODAL.ROOT_MODAL_FLOW,
  SHEET.UNSUPPORTED_REGION_MODAL,
);
export const createEligibilityFailedModalNavigationDetails = createNavigationDetails(
  MODAL.ROOT_MODAL_FLOW,
  SHEET.ELIGIBILITY_FAILED_MODAL,
);

const openRegions = () => {
  const target = { screen: RAMP.TOKEN_SELECTION_ROOT, params: { screen: RAMP.REGION_SELECTOR } };
  const { navigation } = NavigationHolder;
  if (navigation) openInMain(navigation, { screen: RAMP.TOKEN_SELECTION, params: target });
};

/** Says that buying and selling are not available in the user's region. */
export const RampUnsupportedModal = () => (
  <RampsInfoSheet
    testIDs={RAMP_UNSUPPORTED_MODAL_TEST_IDS}
    title={strings('fiat_on_ramp_aggregator.unsupported_region_modal.title')}
    description={strings('fiat_on_ramp_aggregator.unsupported_region_modal.description')}
    actions={[{ label: strings('fiat_on_ramp_aggregator.unsupported_region_modal.got_it') }]}
  />
);

/** Says that the user's region could not be determined. */
export const EligibilityFailedModal = () => (
  <RampsInfoSheet
    testIDs={ELIGIBILITY_FAILED_MODAL_TEST_IDS}
    title={strings('fiat_on_ramp_aggregator.eligibility_failed_modal.title')}
    description={strings('fiat_on_ramp_aggregator.eligibility_failed_modal.description')}
    actions={[
      { label: strings('fiat_on_ramp_aggregator.eligibility_failed_modal.choose_region'), onPress: openRegions },
    ]}
  />
);

export const RampsServiceDisruptionModal = () => (
  <RampsInfoSheet
    testIDs={RAMPS_SERVICE_DISRUPTION_MODAL_TEST_IDS}
    title={strings('fiat_on_ramp_aggregator.service_disruption_modal.title')}
    description={strings('fiat_on_ramp_aggregator.service_disruption_modal.description')}
    actions={[{ label: strings('fiat_on_ramp_aggregator.unsupported_region_modal.got_it') }]}
  />
);
