import type { NavigationAction } from '@react-navigation/native';

type Parent = {
  getParent(): Parent | undefined;
  getState(): { key: string };
  dispatch(action: NavigationAction): void;
};

/**
 * Lets the stack that holds the whole flow act, so that nobody comes back into it. Who has left the flow meanwhile stays
 * where they are.
 */
export function leaveFlow(navigation: unknown, action: NavigationAction): void {
  const flow = (navigation as Parent).getParent();
  const around = flow?.getParent() ?? flow;
  // With its stack for a target the action concerns the flow, and not whatever lies on top by now.
  around?.dispatch({ ...action, target: around.getState().key });
}
