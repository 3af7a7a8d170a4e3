/*
 * Builds the callback that leaves a conversion by navigating down through the home navigator and
 * the main flow. A feature flag decides whether it ends on the cash tokens view or on the wallet
 * view.
 */
import { CommonActions, type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { RouteNames } from '~/navigation/routes';
import { selectMoneyHubEnabledFlag } from '~/selectors/featureFlagController/money';

const { HOME_TABS, MAIN_FLOW, ONBOARDING, WALLET, WALLET_VIEW } = RouteNames;

/**
 * After a conversion, shows the pending kUSD. The screens before it close, so that Back cannot start the conversion
 * again.
 */
export function useKusdConfirmNavigation(): { navigateOnConfirm: () => void } {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const hasHub = useSelector(selectMoneyHubEnabledFlag);
  const navigateOnConfirm = useCallback(() => {
    const home = { screen: WALLET.HOME, params: { screen: WALLET_VIEW } };
    const target = hasHub ? { screen: WALLET.CASH_TOKENS_FULL_VIEW } : { screen: HOME_TABS, params: home };
    // With pop, navigating goes back to a matching screen already in the stack and drops those
    // above it, instead of pushing a second copy.
    const params = { ...target, pop: true };
    navigation.dispatch(
      CommonActions.navigate(ONBOARDING.HOME_NAV, { screen: MAIN_FLOW, pop: true, params }, { pop: true }),
    );
  }, [navigation, hasHub]);
  return { navigateOnConfirm };
}
