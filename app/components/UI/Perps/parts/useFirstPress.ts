import { useRef } from 'react';

/** Calls only the first action: a confirmed screen still receives presses while it closes. */
export function useFirstPress(): (act: () => void) => void {
  const isPressed = useRef(false);
  return (act) => {
    if (isPressed.current) return;
    isPressed.current = true;
    act();
  };
}
