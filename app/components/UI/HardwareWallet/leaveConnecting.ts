import { type NavigationProp, type ParamListBase, StackActions } from '@react-navigation/native';

type ScreenNavigation = Pick<NavigationProp<ParamListBase>, 'getParent' | 'isFocused'>;

/** Leaves the flow that connects a device, unless the user has already opened another screen. */
export function leaveConnecting(navigation: ScreenNavigation): void {
  const flow = navigation.getParent();
  if (!flow || !navigation.isFocused()) return;
  const { index, routes } = flow.getState();
  const isAfterChoice = routes[index - 1]?.name === 'ConnectHardwareWalletFlow';
  flow.dispatch(StackActions.pop(isAfterChoice ? 2 : 1));
}
