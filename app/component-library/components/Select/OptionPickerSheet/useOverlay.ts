import { type ReactNode, useState } from 'react';

export type Overlay = (close: () => void) => ReactNode;

/** For a page that lays sheets over itself: what is drawn inside its scroll view could not. */
export function useOverlay() {
  const [overlay, setOverlay] = useState<ReactNode>();
  const [show] = useState(() => (draw: Overlay) => setOverlay(draw(() => setOverlay(undefined))));
  return { overlay, show };
}
