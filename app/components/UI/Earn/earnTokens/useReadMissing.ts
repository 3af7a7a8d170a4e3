import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';

/**
 * Reads the lending markets and positions again when they are missing. Without them, after a start while offline, lent
 * tokens could not be withdrawn.
 */
export function useReadMissing(): void {
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  useFocusEffect(
    useCallback(() => {
      const { EarnController } = EngineHolder.context;
      const { markets, positions } = EarnController.state.lending;
      if (address && (!positions || markets.length === 0)) void EarnController.refreshEarnPortfolio(address);
    }, [address]),
  );
}
