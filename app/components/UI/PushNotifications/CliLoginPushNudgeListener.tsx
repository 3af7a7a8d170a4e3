import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { subscribeCliLoginPushNudge } from '~/core/SDKConnectV2';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

/**
 * Calls back when a command-line tool has logged in but push notifications are off, so the user would miss its approval
 * requests.
 */
export function useCliLoginPushNudge(onNudge: () => void): void {
  const tell = useEffectEvent(onNudge);
  useEffect(() => subscribeCliLoginPushNudge(() => tell()), []);
}

/** Opens the sheet that offers to switch push notifications on. */
export function CliLoginPushNudgeListener() {
  const { navigate } = useNavigation<NavigationReference>();
  useCliLoginPushNudge(() =>
    navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
      screen: RouteNames.SHEET.PUSH_NOTIFICATION_NUDGE,
      params: { isForRequests: true },
    }),
  );
  return null;
}
