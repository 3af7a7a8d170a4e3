import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectUserLoggedIn } from '~/selectors/user';
import type { RootState } from '~/store/types';

/** A screen that navigates by itself, when its work ends, closes all that lies above it: the lock screen too. */
export function useStayCovered(): void {
  const store = useStore<RootState>();
  useFocusEffect(
    useCallback(() => {
      if (EngineHolder.isUnlocked) return;
      const { navigation } = NavigationHolder;
      // Only while somebody is logged in is there an attempt to unlock that will take the lock screen away again.
      if (selectUserLoggedIn(store.getState())) navigation?.navigate(RouteNames.LOCK_SCREEN);
      else navigation?.reset({ routes: [{ name: RouteNames.ONBOARDING.LOGIN }] });
    }, [store]),
  );
}
