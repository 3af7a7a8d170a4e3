import { dismissToast, suppressToasts } from '@nembra/design-system';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectExistingUser } from '~/selectors/user';

/**
 * For a screen that covers the wallet: hides toasts while the wallet is locked. Toasts are shown above all screens and
 * may name an account, and work that ends after the lock can still create one.
 */
export function useNoToastsWhileLocked(): void {
  const isUnlocked = useSelector(selectIsUnlocked);
  const hasWallet = useSelector(selectExistingUser);
  useEffect(dismissToast, []);
  // The screen stays mounted for a moment after an unlock or a reset, whose toasts must be shown.
  useEffect(() => {
    if (isUnlocked || !hasWallet) return;
    return suppressToasts();
  }, [isUnlocked, hasWallet]);
}
