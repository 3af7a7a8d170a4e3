import type { NavigationAction } from '@react-navigation/native';

type Parent = {
  getParent(): Parent | undefined;
  getState(): { key: string };
  dispatch(action: NavigationAction): void;
};

/**
 * Applies a navigation action to the whole purchase or sale, so that Back cannot return into it. Does nothing if the
 * user has already left it.
 */
export function leaveFlow(navigation: unknown, action: NavigationAction): void {
  const flow = (navigation as Parent).getParent();
  const around = flow?.getParent() ?? flow;
  // With its own stack as the target, the action affects this flow, and not another screen on top of it.
  around?.dispatch({ ...action, target: around.getState().key });
}
