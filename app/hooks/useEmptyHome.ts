import { useSelector } from 'react-redux';
import { selectChainId } from '~/selectors/networkController';
import { selectIsAtFirstOnboardingStep } from '~/selectors/onboarding';
import { isWalletAssetTestNetwork } from '~/util/assets';
import { useHoldings } from './useHoldings';

/** What the home screen shows for an empty account: the first step for a new wallet, else the ways to add funds. */
export function useEmptyHome(): 'first-step' | 'ways-to-fill' | undefined {
  const { isEmpty } = useHoldings();
  const isOnTestNetwork = isWalletAssetTestNetwork(useSelector(selectChainId));
  const isNew = useSelector(selectIsAtFirstOnboardingStep);
  if (!isEmpty || isOnTestNetwork) return undefined;
  return isNew ? 'first-step' : 'ways-to-fill';
}
