import type { NavigationAction } from '@react-navigation/native';

type Parent = { getParent(): Parent | undefined; dispatch(action: NavigationAction): void };

/** Lets the stack that holds the whole flow act, so that nobody comes back into it. */
export function leaveFlow(navigation: unknown, action: NavigationAction): void {
  const flow = (navigation as Parent).getParent();
  (flow?.getParent() ?? flow)?.dispatch(action);
}
