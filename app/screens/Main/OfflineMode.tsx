/*
 * Shows one of two notices, region block or lost connection, and closes through the same `leave`
 * callback from every button. Opened with `autoDismissOnReconnect`, it also listens to the
 * connection and closes by itself at the first report of being online.
 */
import { HelpText } from '@nembra/design-system';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useSelector } from 'react-redux';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { reachability } from '~/platform/reachability';
import { getNodaraBlockedSelector } from '~/selectors/nodaraAvailability';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';

/** Says that the phone is offline, or that the node provider blocks the user's region. The user can always close it. */
export function OfflineMode() {
  const navigation = useNavigation();
  const { autoDismissOnReconnect } = useParams<{ autoDismissOnReconnect?: boolean }>();
  // A screen opened for a lost connection keeps the offline text even when the store says blocked.
  // The selector stays left of `&&` because hooks must run on every render.
  const isBlocked = useSelector(getNodaraBlockedSelector) && !autoDismissOnReconnect;
  const [hasTried, setHasTried] = useState(false);
  const leave = useCallback(() => goBackIfFocused(navigation), [navigation]);

  // What `subscribe` returns becomes the cleanup, so listening ends when the screen loses focus.
  useFocusEffect(
    useCallback(
      () => (autoDismissOnReconnect ? reachability.subscribe((isOnline) => isOnline && leave()) : undefined),
      [autoDismissOnReconnect, leave],
    ),
  );

  async function tryAgain(): Promise<void> {
    // A check that fails counts as offline, so the user sees the hint instead of nothing.
    if (await reachability.isOnline().catch(() => false)) leave();
    else setHasTried(true);
  }

  if (isBlocked) {
    return (
      <NoticeScreen
        severity="warning"
        title={strings('offline_mode.blocked_title')}
        description={strings('offline_mode.blocked_description')}
      >
        <NoticeAction label={strings('controls.got_it')} onPress={leave} />
      </NoticeScreen>
    );
  }
  return (
    <NoticeScreen
      severity="warning"
      title={strings('offline_mode.title')}
      description={strings('offline_mode.description')}
    >
      {hasTried ? <HelpText severity="warning">{strings('offline_mode.still_offline')}</HelpText> : null}
      <NoticeAction label={strings('offline_mode.try_again')} onPress={tryAgain} />
      <NoticeAction label={strings('offline_mode.go_on')} variant="secondary" onPress={leave} />
    </NoticeScreen>
  );
}
