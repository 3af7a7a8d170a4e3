import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';
import { AppLogger } from '~/util/logger';

/** The phone's reduced motion setting. Undefined until it has been read. */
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

/** Like `useReduceMotionState`, but true until the setting has been read, so that nothing moves by mistake. */
export const useReduceMotion = (): boolean => useReduceMotionState() ?? true;
