import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsNetwork } from '~/selectors/perpsController';

/** Who trades, and on which network. */
export function useTraderKey(): string {
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  return `${address} ${useSelector(selectPerpsNetwork)}`;
}

/** Closes a form when another account or network is chosen: what it shows is not theirs. */
export function useLeaveOnSwitch(): void {
  const navigation = useNavigation();
  const now = useTraderKey();
  const [before] = useState(now);
  // What lies above it goes first.
  const isFocused = useIsFocused();
  const isLeaving = isFocused && now !== before;
  useEffect(() => {
    if (isLeaving) navigation.goBack();
  }, [isLeaving, navigation]);
}
