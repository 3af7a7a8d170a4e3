import { useEffect } from 'react';
import { Keyboard } from 'react-native';
import { TuzoLoader } from '~/components/UI/TuzoLoader';
import { useBackButton } from '~/hooks/useBackButton';
import { useNoToastsWhileLocked } from '~/hooks/useNoToastsWhileLocked';

const stay = () => true;

/** Covers the wallet until it is unlocked, or until the login screen replaces it. */
export function LockScreen() {
  useBackButton(stay);
  useEffect(() => Keyboard.dismiss(), []);
  useNoToastsWhileLocked();
  return <TuzoLoader />;
}
