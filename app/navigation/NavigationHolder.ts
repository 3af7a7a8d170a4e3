import type { RouteName, RouteParams } from './routes';

export type NavigateOptions = {
  /** Goes back to the route if it is already in the stack, instead of opening it again. */
  pop?: boolean;
};

export type ResetState = {
  index?: number;
  routes: { name: RouteName; params?: object; state?: ResetState }[];
};

/** The navigation functions for code outside of components. */
export type NavigationReference = {
  /** Can be called without the object, as a destructured function. */
  navigate<Name extends RouteName>(this: void, name: Name, params?: RouteParams[Name], options?: NavigateOptions): void;
  reset(state: ResetState): void;
  dispatch(action: { type: string; payload?: object }): void;
  setParams(params: object): void;
  /** The state of the whole navigation tree, in the format of `reset`. */
  getRootState(): ResetState | undefined;
  getCurrentRoute(): { name: string; params?: object } | undefined;
  canGoBack(): boolean;
  goBack(): void;
};

/**
 * Gives code outside of components access to the root navigation. `navigation` is undefined until the container is
 * mounted, and stays the same object after that.
 */
export const NavigationHolder: { navigation?: NavigationReference } = {};
