import { StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { RouteNames } from '~/navigation/routes';
import { closeSession, getSession } from './sessions';

type State = {
  key?: string;
  index?: number;
  routes: { key?: string; name: string; params?: object; state?: State }[];
};
/** The parts of a screen's navigation object that are used below. */
export type FlowNavigation = {
  getParent?(): FlowNavigation | undefined;
  getState?(): State | undefined;
  goBack?(): void;
  pop?(): void;
  dispatch?(action: object): void;
  setOptions?(options: object): void;
};

const { HEADLESS_FLOW, HEADLESS_HOST } = RouteNames.RAMP;

/** Closes all screens of a purchase started by a feature. Returns false if there is no screen to return to. */
export function dismissHeadlessFlow(navigation: FlowNavigation): boolean {
  return attempt(() => {
    const parent = navigation.getParent?.();
    const grandparent = parent?.getParent?.();
    const around = grandparent?.getState?.();
    const flow = around?.routes.find(({ name }) => name === HEADLESS_FLOW);
    if (flow && grandparent?.dispatch) {
      // If the lock screen is on top, remove only the purchase.
      grandparent.dispatch({ ...StackActions.pop(), source: flow.key, target: around?.key });
      return true;
    }
    const leave =
      grandparent?.goBack?.bind(grandparent) ??
      grandparent?.pop?.bind(grandparent) ??
      parent?.pop?.bind(parent) ??
      navigation.goBack?.bind(navigation);
    leave?.();
    return leave !== undefined;
  });
}

/** Goes back once if the top screen is the host of this purchase or, without an id, of any purchase. */
export function dismissHeadlessEntryFromRoot(navigation: FlowNavigation, sessionId?: string): boolean {
  return attempt(() => {
    const focused = findFocusedRoute(navigation.getState?.());
    if (focused?.name !== HEADLESS_HOST) return false;
    const { headlessSessionId } = (focused.params ?? {}) as { headlessSessionId?: string };
    if (sessionId && headlessSessionId && headlessSessionId !== sessionId) return false;
    navigation.goBack?.();
    return true;
  });
}

/** Makes the purchase's screen transparent and lets touches through to the caller's screen below. */
export function setHeadlessEntryCardTouchThrough(navigation: FlowNavigation, touchThrough: boolean): boolean {
  return attempt(() => {
    const grandparent = navigation.getParent?.()?.getParent?.();
    if (!grandparent?.setOptions) return false;
    const cardStyle = { backgroundColor: 'transparent', pointerEvents: touchThrough ? 'none' : 'auto' };
    grandparent.setOptions({ cardStyle });
    return true;
  });
}

/** Used by each screen of the purchase: when the last one closes, the purchase is cancelled. */
export function useHeadlessSessionDismissal(sessionId: string | undefined): void {
  const navigation = useNavigation() as FlowNavigation;
  const endIfLeft = useEffectEvent((leftSessionId: string | undefined) => closeLeftSession(navigation, leftSessionId));
  useEffect(() => () => endIfLeft(sessionId), [sessionId]);
}

export function closeLeftSession(navigation: FlowNavigation, sessionId: string | undefined): void {
  const session = getSession(sessionId);
  // If an order is being looked up, its result decides.
  if (!sessionId || !session || session.status === 'settling' || hasHost(navigation)) return;
  closeSession(sessionId, { reason: 'user_dismissed' });
}

function hasHost(navigation: FlowNavigation): boolean {
  const search = (state?: State): boolean =>
    state?.routes.some(({ name, state: nested }) => name === HEADLESS_HOST || search(nested)) ?? false;
  return attempt(() => search(navigation.getState?.()));
}

function findFocusedRoute(state: State | undefined): State['routes'][number] | undefined {
  const route = state?.routes[state.index ?? state.routes.length - 1];
  return route?.state ? findFocusedRoute(route.state) : route;
}

function attempt(step: () => boolean): boolean {
  try {
    return step();
  } catch {
    return false;
  }
}
