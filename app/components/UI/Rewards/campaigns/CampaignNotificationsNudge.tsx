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

// The sheet is shown once for each run of the app.
let hasBeenShown = false;

type NudgeInputs = {
  canPromptToEnableNotifications: boolean;
  areNotificationsEnabled: boolean;
  /** The rewards page that is shown, even if a sheet covers it. */
  routeName: string | undefined;
  /** Returns whether the sheet has opened. */
  showEnableNotificationsNudge(): boolean;
  closeEnableNotificationsNudge(): void;
};

/** Offers to switch notifications on when the user looks at a campaign without them. */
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

/** Mounted beside the stack of a member's pages. */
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
      navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: NUDGE, params: { isForRequests: false } });
      return true;
    },
    closeEnableNotificationsNudge: () => {
      // Once notifications are on, the sheet closes by itself, after a hint about the phone's own settings.
      if (!selectIsNembraNotificationsEnabled(store.getState())) closeSheet(NUDGE);
    },
  });
  return null;
}
