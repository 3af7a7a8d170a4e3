import { getHexEvmChainId } from '@nembra/primitives';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import {
  selectMayUseSmartTransactions,
  selectSmartTransactionsOptInStatus,
} from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';

/** Has the wallet ask whether the relay works on the chain that a screen shows, where the wallet may use it. */
export function useRefreshSmartTransactionsLiveness(chainId: string | undefined): void {
  const hexChainId = getHexEvmChainId(chainId);
  const mayAsk = useSelector(
    (state: RootState) => selectSmartTransactionsOptInStatus(state) && selectMayUseSmartTransactions(state, hexChainId),
  );
  useEffect(() => {
    if (mayAsk && hexChainId) void Engine.context.SmartTransactionsController.fetchLiveness({ chainId: hexChainId });
  }, [mayAsk, hexChainId]);
}
