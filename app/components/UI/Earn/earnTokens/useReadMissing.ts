import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';

/** A wallet that was opened without a network knows no market, and so offers no way to what is lent: it looks again. */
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
