import { getHexEvmChainId } from '@nembra/primitives';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import {
  selectMayUseSmartTransactions,
  selectSmartTransactionsOptInStatus,
} from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';

/** Checks whether the relay is available on a screen's chain, if smart transactions are allowed there. */
export function useRefreshSmartTransactionsLiveness(chainId: string | undefined): void {
  const hexChainId = getHexEvmChainId(chainId);
  const mayAsk = useSelector(
    (state: RootState) => selectSmartTransactionsOptInStatus(state) && selectMayUseSmartTransactions(state, hexChainId),
  );
  useEffect(() => {
    if (mayAsk && hexChainId) void Engine.context.SmartTransactionsController.fetchLiveness({ chainId: hexChainId });
  }, [mayAsk, hexChainId]);
}
