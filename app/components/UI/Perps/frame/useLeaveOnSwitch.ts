import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsNetwork } from '~/selectors/perpsController';

/** Identifies the selected account and network. */
export function useTraderKey(): string {
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  return `${address} ${useSelector(selectPerpsNetwork)}`;
}

/** Closes a form when the account or network is switched, since its data belongs to the old one. */
export function useLeaveOnSwitch(): void {
  const navigation = useNavigation();
  const now = useTraderKey();
  const [before] = useState(now);
  // Screens above this one close first.
  const isFocused = useIsFocused();
  const isLeaving = isFocused && now !== before;
  useEffect(() => {
    if (isLeaving) navigation.goBack();
  }, [isLeaving, navigation]);
}
