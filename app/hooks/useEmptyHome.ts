import { useSelector } from 'react-redux';
import { selectChainId } from '~/selectors/networkController';
import { selectIsAtFirstOnboardingStep } from '~/selectors/onboarding';
import { isWalletAssetTestNetwork } from '~/util/assets';
import { useHoldings } from './useHoldings';

/** What an account that holds nothing finds on its home: a new wallet its first step, any other the ways to fill it. */
export function useEmptyHome(): 'first-step' | 'ways-to-fill' | undefined {
  const { isEmpty } = useHoldings();
  const isOnTestNetwork = isWalletAssetTestNetwork(useSelector(selectChainId));
  const isNew = useSelector(selectIsAtFirstOnboardingStep);
  if (!isEmpty || isOnTestNetwork) return undefined;
  return isNew ? 'first-step' : 'ways-to-fill';
}
