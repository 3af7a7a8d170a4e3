import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';
import { AppLogger } from '~/util/logger';

/** Whether the user has asked the phone for less motion; nothing until it has answered. */
export function useReduceMotionState(): boolean | undefined {
  const [isReduced, setReduced] = useState<boolean>();
  useEffect(() => {
    let isLeft = false;
    const subscription = AccessibilityInfo.addEventListener('reduceMotionChanged', setReduced);
    AccessibilityInfo.isReduceMotionEnabled().then(
      (answer) => {
        if (!isLeft) setReduced(answer);
      },
      (error: unknown) => {
        AppLogger.error(error, 'useReduceMotionState: isReduceMotionEnabled failed');
        if (!isLeft) setReduced(true);
      },
    );
    return () => {
      isLeft = true;
      subscription.remove();
    };
  }, []);
  return isReduced;
}

/** The same for what must not move by mistake: until the phone has answered, it has asked for less. */
export const useReduceMotion = (): boolean => useReduceMotionState() ?? true;
