import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useRef, useSyncExternalStore } from 'react';
import { Platform } from 'react-native';
import { BackPressesContext } from '../backPresses';

const openLayers: (() => boolean)[] = [];
let layerCount = 0;
const layerListeners = new Set<() => void>();

/** While a sheet or dialog is on top, it handles Back and Escape, and the screens below do not receive them. */
export function useWayOut({ isOpen, onLeave }: { isOpen: boolean; onLeave: (() => void) | undefined }): void {
  const backPresses = useContext(BackPressesContext);
  const navigation = useContext(NavigationContext);
  const latest = useRef(onLeave);
  latest.current = onLeave;

  useEffect(() => {
    if (!isOpen) return;
    const leave = () => {
      if (navigation && !navigation.isFocused()) return false;
      latest.current?.();
      return true;
    };
    const stops = [backPresses?.subscribe(leave), Platform.OS === 'web' ? subscribeToEscape(leave) : undefined];
    countLayer(1);
    return () => {
      countLayer(-1);
      for (const stop of stops) stop?.();
    };
  }, [isOpen, backPresses, navigation]);
}

/** Whether a sheet or dialog is open, as its own route or within a screen. */
export function useIsAnyLayerOpen(): boolean {
  return useSyncExternalStore(subscribeToLayers, () => layerCount > 0);
}

function countLayer(change: 1 | -1): void {
  layerCount += change;
  for (const listener of layerListeners) listener();
}

function subscribeToLayers(listener: () => void): () => void {
  layerListeners.add(listener);
  return () => layerListeners.delete(listener);
}

function subscribeToEscape(leave: () => boolean): () => void {
  openLayers.push(leave);
  document.addEventListener('keydown', onKeyDown);
  return () => {
    openLayers.splice(openLayers.indexOf(leave), 1);
    if (openLayers.length === 0) document.removeEventListener('keydown', onKeyDown);
  };
}

function onKeyDown({ key }: KeyboardEvent): void {
  if (key === 'Escape') [...openLayers].reverse().some((leave) => leave());
}
