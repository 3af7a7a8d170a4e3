import { useNavigation, useNavigationState } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useSelector, useStore } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  selectIsNembraNotificationsEnabled,
  selectIsNotificationsFeatureEnabled,
} from '~/selectors/notificationServices';
import type { RootState } from '~/store/types';
import { closeSheet } from '~/util/navigation/closeSheet';

const CAMPAIGN_ROUTES: readonly (string | undefined)[] = [
  RouteNames.REWARDS_CAMPAIGNS_VIEW,
  RouteNames.REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW,
  RouteNames.REWARDS_SEASON_ONE_CAMPAIGN_DETAILS_VIEW,
  RouteNames.REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW,
  RouteNames.REWARDS_PREDICT_THE_PITCH_CAMPAIGN_DETAILS_VIEW,
];
const NUDGE = RouteNames.SHEET.PUSH_NOTIFICATION_NUDGE;

// Once for each run of the app.
let hasBeenShown = false;

type NudgeInputs = {
  canPromptToEnableNotifications: boolean;
  areNotificationsEnabled: boolean;
  /** The page of the rewards that is shown, whatever sheet lies over it. */
  routeName: string | undefined;
  /** Gives whether the sheet has opened. */
  showEnableNotificationsNudge(): boolean;
  closeEnableNotificationsNudge(): void;
};

/** Offers to switch notifications on to whoever looks at a campaign without them. */
export function useCampaignNotificationsNudge({
  canPromptToEnableNotifications,
  areNotificationsEnabled,
  routeName,
  ...nudge
}: NudgeInputs): void {
  const isOpener = useRef(false);
  const show = useEffectEvent(nudge.showEnableNotificationsNudge);
  const close = useEffectEvent(nudge.closeEnableNotificationsNudge);
  useEffect(() => {
    if (!canPromptToEnableNotifications || areNotificationsEnabled) return;
    if (!CAMPAIGN_ROUTES.includes(routeName) || hasBeenShown || !show()) return;
    hasBeenShown = true;
    isOpener.current = true;
    return () => {
      if (isOpener.current) close();
      isOpener.current = false;
    };
  }, [canPromptToEnableNotifications, areNotificationsEnabled, routeName]);
}

/** Stands beside the stack of a member's pages. */
export function CampaignNotificationsNudge() {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const routeName = useNavigationState(({ routes, index }) => {
    const pages = routes[index]?.state;
    return pages?.routes[pages.index ?? pages.routes.length - 1]?.name;
  });
  useCampaignNotificationsNudge({
    canPromptToEnableNotifications: useSelector(selectIsNotificationsFeatureEnabled),
    areNotificationsEnabled: useSelector(selectIsNembraNotificationsEnabled),
    routeName,
    showEnableNotificationsNudge: () => {
      navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: NUDGE });
      return true;
    },
    closeEnableNotificationsNudge: () => {
      // Once they are on, the sheet closes by itself, after a word about the phone's own settings.
      if (!selectIsNembraNotificationsEnabled(store.getState())) closeSheet(NUDGE);
    },
  });
  return null;
}
