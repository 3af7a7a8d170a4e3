import { type ReactNode, useState } from 'react';

export type Overlay = (close: () => void) => ReactNode;

/** Renders sheets above a page. A sheet inside the page's scroll view could not cover it. */
export function useOverlay() {
  const [overlay, setOverlay] = useState<ReactNode>();
  const [show] = useState(() => (draw: Overlay) => setOverlay(draw(() => setOverlay(undefined))));
  return { overlay, show };
}
