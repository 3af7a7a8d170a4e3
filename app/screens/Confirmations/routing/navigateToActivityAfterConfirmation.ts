import { CommonActions, type NavigationProp, type ParamListBase, StackActions } from '@react-navigation/native';
import { RouteNames } from '~/navigation/routes';

const { HOME_TABS, MAIN_FLOW, ONBOARDING, TRANSACTIONS_VIEW } = RouteNames;

/** Shows the pending payment in Activity. The screens before it close, so that Back cannot send the payment again. */
export function navigateToActivityAfterConfirmation(navigation: NavigationProp<ParamListBase>): void {
  if (navigation.getState().routeNames.includes(TRANSACTIONS_VIEW)) {
    navigation.dispatch(StackActions.replace(TRANSACTIONS_VIEW));
    return;
  }
  const tabs = { screen: HOME_TABS, pop: true, params: { screen: TRANSACTIONS_VIEW } };
  navigation.dispatch(
    CommonActions.navigate(ONBOARDING.HOME_NAV, { screen: MAIN_FLOW, pop: true, params: tabs }, { pop: true }),
  );
}
