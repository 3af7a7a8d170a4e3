import { useRef } from 'react';

/** Acts on the first press only. What has been confirmed still takes presses while it leaves the screen. */
export function useFirstPress(): (act: () => void) => void {
  const isPressed = useRef(false);
  return (act) => {
    if (isPressed.current) return;
    isPressed.current = true;
    act();
  };
}
