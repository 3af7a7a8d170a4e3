import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { upgradeMoneyAccount } from '~/core/MoneyAccount';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';

/** Lets the money account be made ready while its screens are in sight. What is done already is not done again. */
export function useUpgradeMoneyAccountOnFocus(): void {
  const dispatch = useThunkDispatch();
  useFocusEffect(
    useCallback(() => {
      const controller = new AbortController();
      void dispatch(upgradeMoneyAccount(controller.signal));
      return () => controller.abort();
    }, [dispatch]),
  );
}
