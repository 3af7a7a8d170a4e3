import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';

/** Reads the selected account's balances and their prices again. */
export function useRefreshTokens(): () => Promise<void> {
  const accounts = useSelector(selectSelectedAccountGroupInternalAccounts);
  return useCallback(async () => {
    await EngineHolder.context.AssetsController.getAssets(accounts, { forceUpdate: true });
  }, [accounts]);
}
