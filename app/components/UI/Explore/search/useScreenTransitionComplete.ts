import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';

export const SCREEN_TRANSITION_FALLBACK_MS = 450;

type TransitionEvents = {
  addListener(type: 'transitionEnd', listener: (event: { data?: { closing?: boolean } }) => void): () => void;
};

/** Whether the screen's opening animation has ended. Heavy content waits for it, or the animation would stutter. */
export function useScreenTransitionComplete(): boolean {
  const navigation = useNavigation() as unknown as TransitionEvents;
  const isFocused = useIsFocused();
  const [isComplete, setComplete] = useState(false);
  useEffect(() => {
    if (isComplete || !isFocused) return;
    // Not every navigator reports the end.
    const timer = setTimeout(() => setComplete(true), SCREEN_TRANSITION_FALLBACK_MS);
    const unsubscribe = navigation.addListener('transitionEnd', ({ data }) => {
      if (!data?.closing) setComplete(true);
    });
    return () => {
      clearTimeout(timer);
      unsubscribe();
    };
  }, [isComplete, isFocused, navigation]);
  return isComplete;
}
