/*
 * Waits until the store holds both a sign-in and a profile id, then passes the id to analytics as
 * a user trait.
 */
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { selectCanonicalProfileId, selectIsSignedIn } from '~/selectors/identity';
import { useAnalytics } from '~/util/analytics';
import { UserProfileProperty } from '~/util/metrics';

/** Sends the user's profile id to analytics after the sign-in. */
export function useCanonicalProfileIdTrait(): void {
  const { identify } = useAnalytics();
  const isSignedIn = useSelector(selectIsSignedIn);
  const profileId = useSelector(selectCanonicalProfileId);
  useEffect(() => {
    // A new `identify` function also reruns the effect. A sign-out sends nothing.
    if (isSignedIn && profileId) identify({ [UserProfileProperty.CANONICAL_PROFILE_ID]: profileId });
  }, [isSignedIn, profileId, identify]);
}
