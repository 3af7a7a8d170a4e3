import { useEffect, useRef, useState } from 'react';
import { Appearance } from 'react-native';
import type { PhoneScheme } from './AppTheme';

/**
 * The phone's colour scheme. While a phone takes a picture for its app switcher, it reports both schemes in turn; the
 * delay keeps the app from flashing in the wrong one.
 */
export function useColorSchemeCustom(intervalMs = 0): PhoneScheme {
  const [scheme, setScheme] = useState<PhoneScheme>(() => Appearance.getColorScheme());
  const firstIntervalMs = useRef(intervalMs).current;

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let latest: PhoneScheme;
    const subscription = Appearance.addChangeListener(({ colorScheme }) => {
      latest = colorScheme;
      timer ??= setTimeout(() => {
        timer = undefined;
        setScheme(latest);
      }, firstIntervalMs);
    });
    return () => {
      clearTimeout(timer);
      subscription.remove();
    };
  }, [firstIntervalMs]);

  return scheme;
}
