import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { RouteNames } from '~/navigation/routes';

type Navigator = {
  getParent?(): Navigator | undefined;
  getState?(): { routes: { name: string }[] } | undefined;
  addListener(event: 'state', listener: () => void): () => void;
};

/** Whether the scanner is open above the screen. */
export function useIsQrTabSwitcherOpen(): boolean {
  const navigation = useNavigation() as unknown as Navigator | undefined;
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => {
    const navigators = listNavigators(navigation);
    const look = () => setIsOpen(navigators.some(hasScanner));
    look();
    const stops = navigators.map((navigator) => navigator.addListener('state', look));
    return () => {
      for (const stop of stops) stop();
    };
  }, [navigation]);
  return isOpen;
}

function listNavigators(innermost: Navigator | undefined): Navigator[] {
  return innermost ? [innermost, ...listNavigators(innermost.getParent?.())] : [];
}

function hasScanner(navigator: Navigator): boolean {
  return navigator.getState?.()?.routes.some(({ name }) => name === RouteNames.QR_TAB_SWITCHER) ?? false;
}
