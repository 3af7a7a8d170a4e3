import { dismissToast } from '@nembra/design-system';
import { useEffect } from 'react';
import { Keyboard } from 'react-native';
import { TuzoLoader } from '~/components/UI/TuzoLoader';
import { useBackButton } from '~/hooks/useBackButton';

const stay = () => true;

/** Covers the wallet until it is open again, or until the login screen takes over. */
export function LockScreen() {
  useBackButton(stay);
  useEffect(() => Keyboard.dismiss(), []);
  // Toasts are drawn above all screens, and may name an account.
  useEffect(dismissToast, []);
  return <TuzoLoader />;
}
