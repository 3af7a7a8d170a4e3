import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useSelector } from 'react-redux';
import { MINUTE } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import {
  selectCardHomeDataReadAt,
  selectCardHomeDataStatus,
  selectIsCardAuthenticated,
} from '~/selectors/cardController';

/**
 * Reads the card's data when a screen gets the focus, and after every sign-in or sign-out. Returns true if the issuer
 * has not answered and the known data are from an earlier time.
 */
export function useIsCardDataOutdated(): boolean {
  const isIdle = useSelector(selectCardHomeDataStatus) === 'idle';
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const readAt = useSelector(selectCardHomeDataReadAt);
  const [checkedAt, setCheckedAt] = useState(0);
  useFocusEffect(
    // biome-ignore lint/correctness/useExhaustiveDependencies: cleared data has to be loaded again.
    useCallback(() => {
      const fetch = EngineHolder.context.CardController.fetchCardHomeData();
      void fetch.then(() => setCheckedAt(Date.now()));
    }, [isIdle, isAuthenticated]),
  );
  return readAt !== null && checkedAt - readAt > 2 * MINUTE;
}
