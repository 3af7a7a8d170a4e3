import { type RefObject, useEffect, useRef } from 'react';

/** Whether a screen is still there when something that it began has ended. */
export function useIsMounted(): RefObject<boolean> {
  const isMounted = useRef(true);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
}
