import type { RouteName, RouteParams } from './routes';

export type NavigateOptions = {
  /** Goes back to the route when it already lies in the stack, instead of opening it again. */
  pop?: boolean;
};

export type ResetState = {
  index?: number;
  routes: { name: RouteName; params?: object; state?: ResetState }[];
};

/** What code outside any screen may do with the navigation. */
export type NavigationReference = {
  /** Works detached from the reference. */
  navigate<Name extends RouteName>(this: void, name: Name, params?: RouteParams[Name], options?: NavigateOptions): void;
  reset(state: ResetState): void;
  dispatch(action: { type: string; payload?: object }): void;
  setParams(params: object): void;
  /** The whole tree, in the form that `reset` takes. */
  getRootState(): ResetState | undefined;
  getCurrentRoute(): { name: string; params?: object } | undefined;
  canGoBack(): boolean;
  goBack(): void;
};

/**
 * Leads to the root navigation from outside the screens. `navigation` is absent until the container exists, and the same
 * object ever after.
 */
export const NavigationHolder: { navigation?: NavigationReference } = {};
