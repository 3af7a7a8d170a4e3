import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { EngineHolder } from '~/core/Engine/holder';

/** Calls `forget` for private data as soon as the screen is left or the wallet locks. */
export function useForgetOnLeave(forget: () => void): void {
  const latest = useRef(forget);
  latest.current = forget;
  useFocusEffect(useCallback(() => () => latest.current(), []));
  useEffect(() => {
    const { controllerMessenger } = EngineHolder;
    const onLock = () => latest.current();
    controllerMessenger.subscribe('KeyringController:lock', onLock);
    return () => controllerMessenger.unsubscribe('KeyringController:lock', onLock);
  }, []);
}
