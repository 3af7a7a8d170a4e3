import { type ReactNode, useEffect, useState } from 'react';

const PORTION = 10;

/** A long list, some rows at a time: a site may send hundreds of them, and Reject has to answer meanwhile. */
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
