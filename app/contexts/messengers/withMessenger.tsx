import type { ComponentType } from 'react';
import type { RouteCapabilities } from '~/core/Engine';
import { RouteWithMessenger } from './RouteWithMessenger';

/** Gives a screen its own messenger, which `useMessenger` returns. */
export function withMessenger<Props extends { route: { name: string } }>(
  Component: ComponentType<Props>,
  { capabilities }: { capabilities: RouteCapabilities },
) {
  // Call `withMessenger` outside of rendering. A new call returns a new component type, which
  // React would remount, and a new `capabilities` object makes `RouteWithMessenger` revoke and
  // delegate again.
  return function ScreenWithMessenger(props: Props) {
    return (
      <RouteWithMessenger path={props.route.name} capabilities={capabilities}>
        <Component {...props} />
      </RouteWithMessenger>
    );
  };
}
