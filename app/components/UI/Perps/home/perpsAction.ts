/*
 * Connects the wallet home's perps button to a feature flag and opens the perps home, naming the
 * button as the entry point.
 */
import type { HomepageAction } from '~/components/UI/Homepage';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { getPerpsHomeNavigationTarget, openPerps } from '../frame/openPerps';

/** The perps button on the wallet's home. */
export const perpsAction: HomepageAction = {
  isOffered: selectPerpsEnabledFlag,
  open: (navigate, state) => openPerps(navigate, state, getPerpsHomeNavigationTarget('main_action_button')),
};
