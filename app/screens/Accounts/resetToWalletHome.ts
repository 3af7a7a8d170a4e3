import { CommonActions } from '@react-navigation/native';
import type { NavigationReference, ResetState } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const PATH = [RouteNames.ONBOARDING.HOME_NAV, RouteNames.MAIN_FLOW, RouteNames.HOME_TABS, RouteNames.WALLET.HOME];

/** Closes all open screens and shows the wallet's home. */
export function resetToWalletHome(navigation: Pick<NavigationReference, 'dispatch'>): void {
  const state = PATH.reduceRight<ResetState | undefined>(
    (inner, name) => ({ index: 0, routes: [{ name, ...(inner && { state: inner }) }] }),
    undefined,
  );
  navigation.dispatch(CommonActions.reset(state));
}
