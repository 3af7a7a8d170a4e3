import { type ReactNode, useEffect, useState } from 'react';

const PORTION = 10;

/** Draws a long list in portions: a site may send hundreds of rows, and the Reject button must respond meanwhile. */
export function InPortions({ children }: { children: ReactNode[] }) {
  const [drawn, setDrawn] = useState(PORTION);
  const isWhole = drawn >= children.length;
  useEffect(() => {
    if (isWhole) return;
    const timer = setTimeout(() => setDrawn(drawn + PORTION));
    return () => clearTimeout(timer);
  }, [drawn, isWhole]);
  return children.slice(0, drawn);
}
