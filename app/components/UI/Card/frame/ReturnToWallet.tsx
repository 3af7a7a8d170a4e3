import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { resetToWalletHome } from '~/screens/Accounts';

/** A route that leaves the card's screens for good. */
export function ReturnToWallet() {
  const navigation = useNavigation();
  useEffect(() => resetToWalletHome(navigation), [navigation]);
  return null;
}
