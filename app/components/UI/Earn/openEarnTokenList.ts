import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { eventTracker } from '~/util/analytics';
import { navigateWithDetails } from '~/util/navigation/navUtils';
import { getDecimalChainId } from '~/util/networks';
import { EVENT_LOCATIONS } from './constants';
import { EARN_INPUT_VIEW_ACTIONS } from './input/actions';

/** Navigation target of the list of tokens to earn with. */
const EARN_TOKEN_LIST_TARGET = {
  screen: RouteNames.STAKING.MODALS.EARN_TOKEN_LIST,
  params: {
    tokenFilter: {
      includeNativeTokens: true,
      includeStakingTokens: false,
      includeLendingTokens: true,
      includeReceiptTokens: false,
    },
    onItemPressScreen: EARN_INPUT_VIEW_ACTIONS.DEPOSIT,
  },
};

/** Opens the list of tokens to earn with, from the menu or the sheet of all actions. */
export function openEarnTokenList(navigate: NavigationReference['navigate'], state: RootState): void {
  navigateWithDetails({ navigate }, ['StakeModals', EARN_TOKEN_LIST_TARGET]);
  eventTracker.track(KestlyticsEvents.EARN_BUTTON_CLICKED, {
    text: 'Earn',
    location: EVENT_LOCATIONS.WALLET_ACTIONS_BOTTOM_SHEET,
    chain_id_destination: getDecimalChainId(selectChainId(state)),
  });
}
