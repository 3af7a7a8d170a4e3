import { dismissToast, suppressToasts } from '@nembra/design-system';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectExistingUser } from '~/selectors/user';

/**
 * For a screen that covers the wallet. Toasts are drawn above all screens and may name an account: what is said to the
 * wallet's owner, also by work that ends after the lock, is not for whoever holds the phone now.
 */
export function useNoToastsWhileLocked(): void {
  const isUnlocked = useSelector(selectIsUnlocked);
  const hasWallet = useSelector(selectExistingUser);
  useEffect(dismissToast, []);
  // The screen outlasts an unlock or a reset by a moment, and their toasts must get through.
  useEffect(() => {
    if (isUnlocked || !hasWallet) return;
    return suppressToasts();
  }, [isUnlocked, hasWallet]);
}
