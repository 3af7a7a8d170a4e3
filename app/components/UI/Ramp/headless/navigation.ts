import { StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { RouteNames } from '~/navigation/routes';
import { closeSession, getSession } from './sessions';

type State = {
  key?: string;
  index?: number;
  routes: { key?: string; name: string; params?: object; state?: State }[];
};
/** What the steps below use of a screen's navigation. */
export type FlowNavigation = {
  getParent?(): FlowNavigation | undefined;
  getState?(): State | undefined;
  goBack?(): void;
  pop?(): void;
  dispatch?(action: object): void;
  setOptions?(options: object): void;
};

const { HEADLESS_FLOW, HEADLESS_HOST } = RouteNames.RAMP;

/** Leaves all screens of a purchase that was made without the buy screens. False when there is no way back. */
export function dismissHeadlessFlow(navigation: FlowNavigation): boolean {
  return attempt(() => {
    const parent = navigation.getParent?.();
    const grandparent = parent?.getParent?.();
    const around = grandparent?.getState?.();
    const flow = around?.routes.find(({ name }) => name === HEADLESS_FLOW);
    if (flow && grandparent?.dispatch) {
      // With the lock screen on top, only the purchase may go.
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

/** Goes back once if the host of that purchase, or without an id of any, is on top. */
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

/** Lets the caller's screen be seen under the flow, and touched through it. */
export function setHeadlessEntryCardTouchThrough(navigation: FlowNavigation, touchThrough: boolean): boolean {
  return attempt(() => {
    const grandparent = navigation.getParent?.()?.getParent?.();
    if (!grandparent?.setOptions) return false;
    const cardStyle = { backgroundColor: 'transparent', pointerEvents: touchThrough ? 'none' : 'auto' };
    grandparent.setOptions({ cardStyle });
    return true;
  });
}

/** For each screen of the flow: when the last one has gone, the user has given the purchase up. */
export function useHeadlessSessionDismissal(sessionId: string | undefined): void {
  const navigation = useNavigation() as FlowNavigation;
  const endIfLeft = useEffectEvent((leftSessionId: string | undefined) => closeLeftSession(navigation, leftSessionId));
  useEffect(() => () => endIfLeft(sessionId), [sessionId]);
}

export function closeLeftSession(navigation: FlowNavigation, sessionId: string | undefined): void {
  const session = getSession(sessionId);
  // An order that is being looked up decides by itself.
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
