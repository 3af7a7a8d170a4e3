/*
 * Joins the wallets and accounts in the store with opt-in statuses fetched from the rewards
 * controller. The hook asks about supported accounts only, keeps the answer by account id, and
 * builds the groups again when the store data or the answer changes. `askStatuses` does the
 * fetching in batches, one after another.
 */
import type { InternalAccount } from '@nembra/primitives';
import { useCallback, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectInternalAccountsById } from '~/selectors/accountsController';
import { selectWallets } from '~/selectors/accountTreeController';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RewardsEventName } from '../hooks/useInvalidateByRewardEvents';
import { useRewardsResource } from '../hooks/useRewardsResource';
import { type AccountGroupWithOptInStatus, buildAccountGroupWithOptInStatus, type OptInEntry } from './accountGroups';

const EVENTS: readonly RewardsEventName[] = ['RewardsController:accountLinked'];
const MOST_ADDRESSES = 500;

export type WalletOfGroups = { id: string; name: string; groups: AccountGroupWithOptInStatus[] };

/** Returns all account groups that can take part, by wallet, with the programme's data about their accounts. */
export function useAccountGroupsOptIn() {
  const wallets = useSelector(selectWallets);
  const accounts = useSelector(selectInternalAccountsById);
  const subscriptionId = useSelector(selectRewardsSubscriptionId);

  const load = useCallback(async () => {
    // Accounts left out here get no status, which is how `buildAccountGroupWithOptInStatus` later
    // recognises them as unsupported.
    const supported = Object.values(accounts).filter((account) =>
      EngineHolder.context.RewardsController.isOptInSupported(account),
    );
    return askStatuses(supported);
  }, [accounts]);
  const { data: statuses, isLoading, hasError, refetch } = useRewardsResource(load, EVENTS);

  // Groups that come back as null are dropped first, and then wallets left with no groups. Until
  // there are statuses the list is empty.
  const shown = useMemo<WalletOfGroups[]>(
    () =>
      statuses
        ? wallets
            .map(({ id, metadata, groups }) => ({
              id,
              name: metadata.name,
              groups: Object.values(groups).flatMap(
                (group) => buildAccountGroupWithOptInStatus(group, statuses, accounts, subscriptionId) ?? [],
              ),
            }))
            .filter(({ groups }) => groups.length > 0)
        : [],
    [wallets, accounts, statuses, subscriptionId],
  );
  // `isKnown` tells an empty list that is still waiting for statuses from one where no group
  // qualifies.
  return { wallets: shown, isKnown: statuses !== undefined, isLoading, hasError, refetch };
}

async function askStatuses(accounts: readonly InternalAccount[]): Promise<Record<string, OptInEntry>> {
  const statuses: Record<string, OptInEntry> = {};
  // With 1,200 accounts the batches start at 0, 500 and 1,000, and the last holds 200. If one call
  // fails, the whole function rejects and no partial result is returned.
  for (let start = 0; start < accounts.length; start += MOST_ADDRESSES) {
    const batch = accounts.slice(start, start + MOST_ADDRESSES);
    const addresses = batch.map(({ address }) => address);
    const { ois, sids } = await EngineHolder.controllerMessenger.call('RewardsController:getOptInStatus', {
      addresses,
    });
    for (const [index, { id }] of batch.entries()) {
      // Answers are matched to accounts by position, so `addresses` must keep the order of
      // `batch`. An account with no answer at its index counts as not opted in, with no
      // subscription.
      statuses[id] = { hasOptedIn: ois[index] === true, subscriptionId: sids[index] ?? null };
    }
  }
  return statuses;
}
