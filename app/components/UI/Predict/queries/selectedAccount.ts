import { type Hex, type InternalAccount, isEvmAccountType } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupId } from '~/selectors/accountTreeController';

/** The selected account that owns the trading wallet. */
export function getEvmAccountFromSelectedAccountGroup(): InternalAccount | null {
  if (!EngineHolder.isRunning) return null;
  const accounts = EngineHolder.context.AccountTreeController?.getAccountsFromSelectedAccountGroup() ?? [];
  return accounts.find((account) => account && isEvmAccountType(account.type)) ?? null;
}

/** The address of the selected account that owns the trading wallet. */
export function usePredictAddress(): Hex | undefined {
  // Only used to render again when another account is selected.
  useSelector(selectSelectedAccountGroupId);
  return getEvmAccountFromSelectedAccountGroup()?.address as Hex | undefined;
}
