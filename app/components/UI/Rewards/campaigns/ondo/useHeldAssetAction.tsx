import type { AccountGroupObject } from '@nembra/account-tree-controller';
import type { BottomSheetRef } from '@nembra/design-system';
import type { OndoPosition } from '@nembra/rewards-controller';
import { useRef, useState } from 'react';
import { useStore } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { selectAccountWallets, selectSelectedAccountGroupId } from '~/selectors/accountTreeController';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { getTokenBalancesControllerTokenBalances } from '~/selectors/assets/views';
import { selectRewardsControllerState, selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { AccountGroupSelectRow } from './AccountGroupSelectRow';
import { findHolders, sumBalances } from './holdingRules';

type Choice = { position: OndoPosition; entries: { group: AccountGroupObject; balance: string }[] };

/** Runs an action for a held asset with the account group that holds it. If several groups do, the user chooses one. */
export function useHeldAssetAction({
  isIneligible,
  onNotEligible,
  action,
}: {
  isIneligible: boolean;
  /** Shows that the member does not qualify. `goOn` continues anyway. */
  onNotEligible(goOn: () => void): void;
  action(position: OndoPosition): void;
}) {
  const store = useStore<RootState>();
  const [choice, setChoice] = useState<Choice>();

  const actAs = (groupId: string, position: OndoPosition) => {
    if (groupId !== selectSelectedAccountGroupId(store.getState())) {
      EngineHolder.context.AccountTreeController.setSelectedAccountGroup(groupId as AccountGroupObject['id']);
    }
    action(position);
  };

  const onPress = (position: OndoPosition) => {
    if (isIneligible) return onNotEligible(() => action(position));
    const entries = listHoldingGroups(store.getState(), position.tokenAsset);
    const [only] = entries;
    if (!only) action(position);
    else if (entries.length === 1) actAs(only.group.id, position);
    else setChoice({ position, entries });
  };

  const picker = choice ? (
    <AccountPicker
      {...choice}
      onChoose={(groupId) => actAs(groupId, choice.position)}
      onClose={() => setChoice(undefined)}
    />
  ) : null;
  return { onPress, picker };
}

function listHoldingGroups(state: RootState, tokenAsset: string): Choice['entries'] {
  const subscriptionId = selectRewardsSubscriptionId(state);
  const linked = Object.values(selectRewardsControllerState(state)?.accounts ?? {}).filter(
    (account) => account.subscriptionId === subscriptionId,
  );
  const balances = getTokenBalancesControllerTokenBalances(state);
  const holders = findHolders(
    tokenAsset,
    linked.map(({ account }) => account),
    balances,
  );
  const info = selectAssetsInfo(state);
  const decimals = Object.entries(info).find(([id]) => id.toLowerCase() === tokenAsset.toLowerCase())?.[1]?.decimals;
  const accounts = selectInternalAccounts(state).filter(({ address }) =>
    holders.some((holder) => holder.toLowerCase() === address.toLowerCase()),
  );
  const groups = selectAccountWallets(state).flatMap((wallet): AccountGroupObject[] => Object.values(wallet.groups));
  return groups.flatMap((group) => {
    const own = accounts.filter(({ id }) => group.accounts.includes(id)).map(({ address }) => address);
    const balance = sumBalances({ tokenAsset, addresses: [...new Set(own)], balances, decimals });
    return own.length > 0 ? [{ group, balance }] : [];
  });
}

function AccountPicker({
  position,
  entries,
  onChoose,
  onClose,
}: Choice & { onChoose(groupId: string): void; onClose(): void }) {
  const sheet = useRef<BottomSheetRef>(null);
  const store = useStore<RootState>();
  const selected = selectSelectedAccountGroupId(store.getState());
  return (
    <TitledSheet ref={sheet} title={strings('rewards.ondo_campaign.choose_account')} onClose={onClose}>
      {entries.map(({ group, balance }) => (
        <AccountGroupSelectRow
          key={group.id}
          group={group}
          balance={balance}
          tokenSymbol={position.tokenSymbol}
          isSelected={group.id === selected}
          onPress={() => sheet.current?.onCloseBottomSheet(() => onChoose(group.id))}
        />
      ))}
    </TitledSheet>
  );
}
