import {
  NavigationContext,
  type NavigationProp,
  NavigationRouteContext,
  type ParamListBase,
} from '@react-navigation/native';
import { type ComponentType, type ReactNode, useContext, useEffect, useState } from 'react';

/** Unmounts its children when another tab is selected. A screen that opens above the tabs does not unmount them. */
export function UnmountOnTabBlur({ children }: { children: ReactNode }) {
  const route = useContext(NavigationRouteContext);
  const navigation = useContext(NavigationContext);
  return route && navigation ? (
    <WhileSelected navigation={navigation} routeKey={route.key}>
      {children}
    </WhileSelected>
  ) : (
    children
  );
}

export function withUnmountOnTabBlur<Props extends object>(Component: ComponentType<Props>): ComponentType<Props> {
  const Wrapped = (props: Props) => (
    <UnmountOnTabBlur>
      <Component {...props} />
    </UnmountOnTabBlur>
  );
  // Keep a stack's `screens`, which others read.
  return Object.assign(Wrapped, 'screens' in Component && { screens: Component.screens }, {
    displayName: `WithUnmountOnTabBlur(${Component.displayName || Component.name || 'Component'})`,
  });
}

type Tab = { navigation: NavigationProp<ParamListBase>; routeKey: string; children: ReactNode };

function WhileSelected({ navigation, routeKey, children }: Tab) {
  // A tab is mounted when it is first selected.
  const [isSelected, setSelected] = useState(true);
  // `useNavigationState` misses a tab that is selected together with a return from a screen above the tabs.
  useEffect(
    () =>
      navigation.addListener('state', ({ data: { state } }) => {
        setSelected(state.routes[state.index]?.key === routeKey);
      }),
    [navigation, routeKey],
  );
  return isSelected ? children : null;
}
