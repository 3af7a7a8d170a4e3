import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Reads the account's stake whenever the screen gets focus: an exit may have ended since. */
export function useRefreshStakes(chainId: number): void {
  useFocusEffect(
    useCallback(() => {
      EngineHolder.context.EarnController.refreshPooledStakes({ chainId }).catch((error) =>
        AppLogger.error(error, 'The stake could not be read'),
      );
    }, [chainId]),
  );
}
