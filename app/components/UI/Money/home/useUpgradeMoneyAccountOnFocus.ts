import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { upgradeMoneyAccount } from '~/core/MoneyAccount';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';

/** Prepares the money account for use when one of its screens gets focus. Steps already done are skipped. */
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
