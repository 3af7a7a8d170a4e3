import {
  CommonActions,
  type NavigationProp,
  type ParamListBase,
  useNavigation,
  useRoute,
} from '@react-navigation/native';

type Navigation = NavigationProp<ParamListBase>;

/** Closes this very screen, also when another has come on top of it: going back would close that one. */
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
  // It was the last one of its stack, which then has nothing to show.
  const parent = navigation.getParent<Navigation>();
  const holder = parent?.getState().routes.find(({ state }) => state?.key === stack.key);
  if (parent && holder) closeScreen(parent, holder.key);
}
