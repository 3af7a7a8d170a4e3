import { useEffect, useRef } from 'react';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';

type Ways = {
  onPressContinueWithGoogle: (createWallet: boolean) => void;
  onPressContinueWithApple: (createWallet: boolean) => void;
  onPressImport: () => void;
  onPressCreate: () => void;
};

/** Starts the setup method named in a link, as if its button were pressed. Renders nothing. */
export function FastOnboarding(ways: Ways) {
  const { onboardingType, existing } = useParams<NonNullable<RouteParams[typeof RouteNames.ONBOARDING.ONBOARDING]>>();
  const latest = useRef(ways);
  latest.current = ways;

  useEffect(() => {
    const { onPressContinueWithGoogle, onPressContinueWithApple, onPressImport, onPressCreate } = latest.current;
    const isExisting = existing === 'true';
    if (onboardingType === 'google') onPressContinueWithGoogle(!isExisting);
    else if (onboardingType === 'apple') onPressContinueWithApple(!isExisting);
    else if (onboardingType === 'srp') (isExisting ? onPressImport : onPressCreate)();
  }, [onboardingType, existing]);

  return null;
}
