import { useEffect, useState } from 'react';
import { useForgetOnLeave } from '../hooks/useForgetOnLeave';
import { PIN_ERROR_RESET_DELAY_MS } from './pinRules';

/**
 * Handles the typing of a PIN. A refused one is cleared after a moment, and none is kept after the screen is closed.
 */
export function usePinEntry() {
  const [pin, setPin] = useState('');
  const [error, setError] = useState<string>();
  const [isRefused, setIsRefused] = useState(false);
  useForgetOnLeave(() => setPin(''));
  useEffect(() => {
    if (!isRefused) return;
    const timer = setTimeout(() => {
      setPin('');
      setIsRefused(false);
    }, PIN_ERROR_RESET_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isRefused]);
  return {
    pin,
    error,
    change(typed: string) {
      setIsRefused(false);
      setError(undefined);
      setPin(typed);
    },
    /** Without `keepsPin` the entry is cleared. */
    refuse(reason: string, { keepsPin = false } = {}) {
      setError(reason);
      setIsRefused(!keepsPin);
    },
  };
}
