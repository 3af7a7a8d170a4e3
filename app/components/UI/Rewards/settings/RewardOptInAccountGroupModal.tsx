import { type BottomSheetRef, Button, FontWeight, Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import type { InternalAccount } from '@nembra/primitives';
import { EthScope, isEvmAccountType } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { MultichainAddressRow } from '~/component-library/components/MultichainAccounts/MultichainAddressRow';
import { EngineHolder } from '~/core/Engine/holder';
import { useIsMounted } from '~/hooks/useIsMounted';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { useParams } from '~/util/navigation/navUtils';
import { DontMissOutIconComponent } from '../dashboard/DontMissOutIconComponent';
import { SectionFailure } from '../dashboard/sections';
import { RewardsErrorBanner } from '../parts/banners';
import type { AccountGroupWithOptInStatus } from './accountGroups';
import { useAccountGroupsOptIn } from './useAccountGroupsOptIn';

type Params = RouteParams[typeof RouteNames.MODAL.REWARDS_OPT_IN_ACCOUNT_GROUP];

type OptInListItem =
  | { type: 'header'; title: string }
  | { type: 'account'; address: string; scope: string; networkName: string; isSupported: boolean; hasOptedIn: boolean };

/** Shows the accounts of a group, and adds those that do not take part yet. */
export function RewardOptInAccountGroupModal() {
  const { goBack } = useNavigation();
  const { accountGroupId, isPrompt } = useParams<Params>();
  const isMounted = useIsMounted();
  const sheet = useRef<BottomSheetRef>(null);
  const networks = useSelector(selectNetworkConfigurationsByCaipChainId);
  const { wallets, isKnown, hasError, refetch } = useAccountGroupsOptIn();
  const [isLinking, setIsLinking] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const group = wallets.flatMap(({ groups }) => groups).find(({ id }) => id === accountGroupId);

  const link = async () => {
    if (!group || isLinking) return;
    setIsLinking(true);
    setHasFailed(false);
    const results = await EngineHolder.controllerMessenger
      .call('RewardsController:linkAccountsToSubscriptionCandidate', group.optedOutAccounts)
      .catch(() => [{ success: false }]);
    await refetch();
    if (!isMounted.current) return;
    setIsLinking(false);
    if (results.every(({ success }) => success)) sheet.current?.onCloseBottomSheet();
    else setHasFailed(true);
  };

  const nameOf = (scope: string) => networks[scope as keyof typeof networks]?.name ?? scope;
  return (
    <TitledSheet
      ref={sheet}
      title={group?.name ?? strings('rewards.settings.title')}
      goBack={goBack}
      testID="rewards-opt-in-group"
      footer={
        group && group.optedOutAccounts.length > 0 ? (
          <Button isFullWidth isLoading={isLinking} onPress={link} testID="rewards-link-group">
            {strings('rewards.settings.link_group')}
          </Button>
        ) : undefined
      }
    >
      {isPrompt ? <Invitation /> : null}
      {!isKnown ? hasError ? <SectionFailure onRetry={refetch} /> : <Skeleton height={72} /> : null}
      {isKnown && !group ? (
        <Text color={TextColor.TextAlternative}>{strings('rewards.settings.group_unsupported')}</Text>
      ) : null}
      {group ? listAccounts(group, nameOf).map(drawItem) : null}
      {hasFailed ? (
        <RewardsErrorBanner
          title={strings('rewards.settings.link_failed_title')}
          description={strings('rewards.settings.link_failed_description')}
        />
      ) : null}
    </TitledSheet>
  );
}

/** Shown above the accounts if the sheet has opened by itself. */
function Invitation() {
  const tw = useTailwind();
  return (
    <View style={tw('items-center gap-3 pb-4')}>
      <DontMissOutIconComponent />
      <Text color={TextColor.TextAlternative} twClassName="text-center">
        {strings('rewards.unlinked.current_description')}
      </Text>
    </View>
  );
}

function drawItem(item: OptInListItem, index: number) {
  if (item.type === 'header') {
    return (
      <Text
        key={`header-${item.title}-${index}`}
        fontWeight={FontWeight.Medium}
        color={TextColor.TextAlternative}
        twClassName="pt-2"
      >
        {item.title}
      </Text>
    );
  }
  const { address, scope, networkName } = item;
  return (
    <MultichainAddressRow
      key={`${address}-${scope}-${index}`}
      chainId={scope}
      networkName={networkName}
      address={address}
      testID={`flat-list-item-${address}-${scope}`}
    />
  );
}

/** Returns the accounts, those that can be added first. */
function listAccounts(
  { optedInAccounts, optedOutAccounts, unsupportedAccounts }: AccountGroupWithOptInStatus,
  nameOf: (scope: string) => string,
): OptInListItem[] {
  const section = (title: string, accounts: readonly InternalAccount[], more: Partial<OptInListItem>) =>
    accounts.length === 0
      ? []
      : [
          { type: 'header', title } as const,
          ...accounts.map((account) => {
            // An EVM account is the same on all of its networks.
            const scope = isEvmAccountType(account.type) ? EthScope.Mainnet : (account.scopes[0] ?? '');
            const shown = { type: 'account', address: account.address, scope, networkName: nameOf(scope) } as const;
            return { ...shown, isSupported: true, hasOptedIn: false, ...more } as OptInListItem;
          }),
        ];
  return [
    ...section(strings('rewards.settings.not_linked'), optedOutAccounts, {}),
    ...section(strings('rewards.settings.group_linked'), optedInAccounts, { hasOptedIn: true }),
    ...section(strings('rewards.settings.not_supported'), unsupportedAccounts, { isSupported: false }),
  ];
}
