import { NavigationContext, NavigationRouteContext, useNavigationState } from '@react-navigation/native';
import { type ComponentType, type ReactNode, useContext } from 'react';

/** Unmounts its children when another tab is selected. A screen that opens above the tabs does not unmount them. */
export function UnmountOnTabBlur({ children }: { children: ReactNode }) {
  const route = useContext(NavigationRouteContext);
  const navigation = useContext(NavigationContext);
  return route && navigation ? <WhileSelected routeKey={route.key}>{children}</WhileSelected> : children;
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

function WhileSelected({ routeKey, children }: { routeKey: string; children: ReactNode }) {
  return useNavigationState(({ routes, index }) => routes[index]?.key === routeKey) ? children : null;
}
