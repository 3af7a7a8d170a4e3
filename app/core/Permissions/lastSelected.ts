import { readAccountId } from '@nembra/caip25';
import type { CaipAccountId } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Sorts the list in place: the account that was selected last comes first. */
export function sortAddressesByLastSelected<Address extends string>(addresses: Address[]): Address[] {
  const times = new Map(addresses.map((address) => [address, getLastSelected(address)]));
  return addresses.sort((left, right) => times.get(right)! - times.get(left)!);
}

/** Returns a sorted copy. A list of fewer than two entries is returned as it is. */
export function sortMultichainAccountsByLastSelected(accountIds: CaipAccountId[]): CaipAccountId[] {
  if (accountIds.length < 2) return accountIds;
  const addressOf = (accountId: CaipAccountId) => readAccountId(accountId)?.address ?? '';
  const order = sortAddressesByLastSelected([...new Set(accountIds.map(addressOf))]);
  const places = new Map(order.map((address, place) => [address, place]));
  const placeOf = (accountId: CaipAccountId) => places.get(addressOf(accountId)) ?? 0;
  return [...accountIds].sort((left, right) => placeOf(left) - placeOf(right));
}

function getLastSelected(address: string): number {
  const { AccountsController, AccountTreeController } = EngineHolder.context;
  const account = AccountsController.getAccountByAddress(address);
  const context = account && AccountTreeController.getAccountContext(account.id);
  const group = context && AccountTreeController.getAccountGroupObject(context.groupId);
  return group?.metadata.lastSelected ?? 0;
}
