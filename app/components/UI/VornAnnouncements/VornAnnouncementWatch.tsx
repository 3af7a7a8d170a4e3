/*
 * Renders nothing; waits until unseen announcements may be shown, then navigates to their sheet.
 * `isDue` combines the unseen list with focus, lock, layer and approval state, and the effect
 * starts or cancels a timer when it changes.
 */
import { useIsAnyLayerOpen } from '@nembra/design-system';
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCurrentApproval } from '~/selectors/approvalController';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { useVornAnnouncements } from './useVornAnnouncements';

/** A request that opens together with the page takes precedence. */
const DELAY_MS = 600;

/** Opens new announcements above the current page, once, and never above a sheet or a request. */
export function VornAnnouncementWatch() {
  const { navigate } = useNavigation<NavigationReference>();
  const { unseen } = useVornAnnouncements();
  // Lasts until this component unmounts, even if more announcements arrive.
  const hasOpened = useRef(false);
  const isFocused = useIsFocused();
  const isCovered = useIsAnyLayerOpen();
  const hasRequest = useSelector(selectCurrentApproval) !== undefined;
  const isUnlocked = useSelector(selectIsUnlocked);
  const isDue = unseen.length > 0 && isFocused && isUnlocked && !isCovered && !hasRequest;

  useEffect(() => {
    if (!isDue || hasOpened.current) return;
    // The flag is set only when the timer fires: a request arriving after 300 ms clears the timer,
    // and a full 600 ms starts again once it is gone.
    const timer = setTimeout(() => {
      hasOpened.current = true;
      navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.SHEET.VORN_ANNOUNCEMENTS });
    }, DELAY_MS);
    return () => clearTimeout(timer);
  }, [isDue, navigate]);
  return null;
}
