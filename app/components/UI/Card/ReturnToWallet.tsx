import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { resetToWalletHome } from '~/screens/Accounts';

/** A screen that leaves the card for good. */
export function ReturnToWallet() {
  const navigation = useNavigation<NavigationReference>();
  useEffect(() => resetToWalletHome(navigation), [navigation]);
  return null;
}
