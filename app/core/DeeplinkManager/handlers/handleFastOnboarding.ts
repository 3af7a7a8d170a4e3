import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { selectExistingUser } from '~/selectors/user';
import { createLandingState } from '~/util/navigation/createLandingState';
import { navigateToHomeUrl } from './navigateToHomeUrl';
import { readQuery } from './readQuery';

const ONBOARDING_TYPES = ['google', 'apple', 'srp'];

/**
 * Starts the kind of setup that the link names. If there is a wallet already, opens the wallet instead. Returns false
 * for an unknown kind.
 */
export function handleFastOnboarding({ onboardingPath }: { onboardingPath?: string }): boolean {
  const query = readQuery(onboardingPath);
  const onboardingType = query.get('type') ?? '';
  const { navigation } = NavigationHolder;
  if (!ONBOARDING_TYPES.includes(onboardingType) || !navigation) return false;
  if (selectExistingUser(ReduxService.store.getState())) void navigateToHomeUrl({});
  else navigation.reset(createLandingState({ onboardingType, existing: query.get('existing') ?? '' }));
  return true;
}
