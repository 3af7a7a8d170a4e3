/*
 * Turns an account group and the programme's answers into an entry for the settings list, and
 * gives list items their keys. Account ids are first joined with their account and status. That
 * joined list decides whether the group is shown at all, and is then split by opt-in state.
 * Accounts without a status are collected separately from the group's ids, because the join drops
 * them.
 */
import type { InternalAccount } from '@nembra/primitives';

/** The programme's data about one account. There is an entry for each account that can take part. */
export type OptInEntry = { hasOptedIn: boolean; subscriptionId: string | null };
export type EnrichedAccount = InternalAccount & OptInEntry;

export type AccountGroupWithOptInStatus = {
  id: string;
  name: string;
  optedInAccounts: EnrichedAccount[];
  optedOutAccounts: EnrichedAccount[];
  unsupportedAccounts: InternalAccount[];
};

type Group = { id: string; metadata: { name: string }; accounts: readonly string[] };
/**
 * A lookup may find nothing, and the type makes callers handle that, since a group can name ids
 * that have no account or status.
 */
type ById<Value> = Readonly<Record<string, Value | undefined>>;

/** Returns a group for the list in the settings. Null if it cannot take part, or belongs to another subscription. */
export function buildAccountGroupWithOptInStatus(
  group: Group,
  statuses: ById<OptInEntry>,
  accounts: ById<InternalAccount>,
  subscriptionId?: string | null,
): AccountGroupWithOptInStatus | null {
  const enriched = enrichAccountsWithOptInStatus(group.accounts, statuses, accounts);
  // One conflicting account hides the whole group: if "a" has joined under "mine", the group is
  // null for "other". Without a subscription id nothing can conflict, so only the first condition
  // applies.
  if (enriched.length === 0 || (subscriptionId && hasSubscriptionConflict(enriched, subscriptionId))) return null;
  return {
    id: group.id,
    name: group.metadata.name,
    optedInAccounts: enriched.filter(({ hasOptedIn }) => hasOptedIn),
    optedOutAccounts: enriched.filter(({ hasOptedIn }) => !hasOptedIn),
    unsupportedAccounts: group.accounts.flatMap((id) => (!statuses[id] && accounts[id]) || []),
  };
}

function enrichAccountsWithOptInStatus(
  ids: readonly string[],
  statuses: ById<OptInEntry>,
  accounts: ById<InternalAccount>,
): EnrichedAccount[] {
  return ids.flatMap((id) => {
    const account = accounts[id];
    const status = statuses[id];
    // An id that lacks either its account or its status yields an empty array, which `flatMap`
    // removes. The order of the ids is kept.
    return account && status ? [{ ...account, ...status }] : [];
  });
}

/** An account with an unknown subscription is no conflict: it takes part, and signs in when its group is selected. */
const hasSubscriptionConflict = (accounts: readonly EnrichedAccount[], subscriptionId: string) =>
  accounts.some((account) => account.hasOptedIn && account.subscriptionId && account.subscriptionId !== subscriptionId);

export type SettingsListItem =
  | { type: 'wallet'; walletItem: { wallet: { id: string; name: string } } }
  | { type: 'accountGroup'; accountGroup: AccountGroupWithOptInStatus }
  | { type: 'showMore'; walletId: string; count: number }
  | { type: 'referredByCode' }
  | { type: 'offDevice' }
  | { type: 'optOut' }
  | { type: 'environmentToggle' };

export function getSettingsItemKey(item: Partial<SettingsListItem> & { type: string }, position: number): string {
  const own = 'walletItem' in item ? item.walletItem?.wallet.id.replace('keyring:', '') : undefined;
  // The id "keyring:abc" gives "wallet-abc". If nothing is left after the prefix, the position
  // takes its place, so such wallets still get different keys.
  if (item.type === 'wallet' && 'walletItem' in item && item.walletItem) return `wallet-${own || position}`;
  if (item.type === 'accountGroup' && 'accountGroup' in item && item.accountGroup) {
    return `accountGroup-${item.accountGroup.id}`;
  }
  if (item.type === 'showMore' && 'walletId' in item && item.walletId) return `showMore-${item.walletId}`;
  // These types serve as their own key, so two items of the same type in one list would clash.
  // Anything else, including a wallet, group or "showMore" item without its data, is keyed by
  // position.
  return ['referredByCode', 'offDevice', 'optOut', 'environmentToggle'].includes(item.type)
    ? item.type
    : `item-${position}`;
}
