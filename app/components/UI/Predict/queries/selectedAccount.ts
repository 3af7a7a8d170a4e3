import { type Hex, type InternalAccount, isEvmAccountType } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupId } from '~/selectors/accountTreeController';

/** The account that owns what is held at the venue. */
export function getEvmAccountFromSelectedAccountGroup(): InternalAccount | null {
  if (!EngineHolder.isRunning) return null;
  const accounts = EngineHolder.context.AccountTreeController?.getAccountsFromSelectedAccountGroup() ?? [];
  return accounts.find((account) => account && isEvmAccountType(account.type)) ?? null;
}

/** Its address, which follows the user's choice. */
export function usePredictAddress(): Hex | undefined {
  // The group itself is not needed: its change draws the owner again.
  useSelector(selectSelectedAccountGroupId);
  return getEvmAccountFromSelectedAccountGroup()?.address as Hex | undefined;
}
