/*
 * Keeps the marketing service's user in step with the sign-in state and the profile id in the
 * store, through an effect that reruns when either changes.
 */
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { clearBrazeUser, refreshBrazeBanners, setBrazeUser } from '~/core/Marketing';
import { selectCanonicalProfileId, selectIsSignedIn } from '~/selectors/identity';
import { AppLogger } from '~/util/logger';
import { isVornDistribution } from '~/util/vorn';

/** Sets the signed-in user in the marketing service. Builds with VORN never identify the user to it. */
export function useBrazeIdentity(): void {
  const isSignedIn = useSelector(selectIsSignedIn);
  const profileId = useSelector(selectCanonicalProfileId);
  // Remembers that this hook has set a user, so a start in the signed-out state clears nothing.
  // While signed in without a profile id, neither branch runs.
  const hasUser = useRef(false);
  useEffect(() => {
    if (isVornDistribution()) return;
    try {
      if (isSignedIn && profileId) {
        hasUser.current = true;
        setBrazeUser(profileId);
        refreshBrazeBanners();
      } else if (!isSignedIn && hasUser.current) {
        hasUser.current = false;
        clearBrazeUser();
      }
    } catch (error) {
      AppLogger.error(error, '[Braze] Failed to sync Braze identity');
    }
  }, [isSignedIn, profileId]);
}
