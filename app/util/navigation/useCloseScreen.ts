import {
  CommonActions,
  type NavigationProp,
  type ParamListBase,
  useNavigation,
  useRoute,
} from '@react-navigation/native';

type Navigation = NavigationProp<ParamListBase>;

/** Returns a function that closes this screen even if another one is on top, which `goBack` would close instead. */
export function useCloseScreen(): () => void {
  const navigation = useNavigation<Navigation>();
  const { key } = useRoute();
  return () => closeScreen(navigation, key);
}

function closeScreen(navigation: Navigation, key: string): void {
  if (navigation.isFocused()) {
    navigation.goBack();
    return;
  }
  const stack = navigation.getState();
  const routes = stack.routes.filter((route) => route.key !== key);
  if (routes.length === stack.routes.length) return;
  if (routes.length > 0) {
    navigation.dispatch(CommonActions.reset({ ...stack, routes, index: routes.length - 1 }));
    return;
  }
  // The screen was the only one of its stack, so the stack is closed too.
  const parent = navigation.getParent<Navigation>();
  const holder = parent?.getState().routes.find(({ state }) => state?.key === stack.key);
  if (parent && holder) closeScreen(parent, holder.key);
}
