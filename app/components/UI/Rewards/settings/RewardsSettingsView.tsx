import {
  Button,
  ButtonSize,
  ButtonVariant,
  FontFamily,
  ListItem,
  ListItemVariant,
  ProgressRuler,
  Screen,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { canChangeRewardsEnvUrl } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { environmentKind } from '~/platform/build-settings';
import { cancelBulkLink, resumeBulkLink, setCandidateSubscriptionId, startBulkLink } from '~/reducers/rewards';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { ListSkeleton } from '../activity/RewardsActivityView';
import { SectionFailure } from '../dashboard/sections';
import { useReferralDetails } from '../hooks/useReferralDetails';
import { useRewardsResource } from '../hooks/useRewardsResource';
import { useRewardsToast } from '../hooks/useRewardsToast';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { trackRewardsButton } from '../utils/trackRewardsButton';
import { type AccountGroupWithOptInStatus, getSettingsItemKey, type SettingsListItem } from './accountGroups';
import { EnvironmentRow } from './EnvironmentRow';
import { useAccountGroupsOptIn, type WalletOfGroups } from './useAccountGroupsOptIn';

const { MODAL } = RouteNames;
/** The number of groups of a wallet before "show all". */
const SHOWN_GROUPS = 5;
const SHOWN_OFF_DEVICE = 20;

const loadOffDevice = (subscriptionId: string) =>
  EngineHolder.controllerMessenger.call('RewardsController:getOffDeviceSubscriptionAccounts', subscriptionId);

/** Shows which accounts take part, links the others, and lets the member leave. */
export function RewardsSettingsView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { wallets, isKnown, hasError, refetch } = useAccountGroupsOptIn();
  const { data: offDevice = [] } = useRewardsResource(loadOffDevice);
  const [openWallets, setOpenWallets] = useState<readonly string[]>([]);
  const referredByCode = useSelector(({ rewards }: RootState) => rewards.referredByCode);
  useReferralDetails();
  useTrackRewardsPageView({ page_type: 'settings' });

  const items: SettingsListItem[] = [
    ...wallets.flatMap((wallet) => listWallet(wallet, openWallets.includes(wallet.id))),
    ...(offDevice.length > 0 ? [{ type: 'offDevice' } as const] : []),
    ...(referredByCode ? [{ type: 'referredByCode' } as const] : []),
    { type: 'optOut' },
    ...(canChangeRewardsEnvUrl(environmentKind) ? [{ type: 'environmentToggle' } as const] : []),
  ];

  const draw = (item: SettingsListItem) => {
    switch (item.type) {
      case 'wallet':
        return (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pt-4">
            {item.walletItem.wallet.name}
          </Text>
        );
      case 'accountGroup':
        return <AccountGroupRow group={item.accountGroup} />;
      case 'showMore':
        return (
          <TextButton onPress={() => setOpenWallets([...openWallets, item.walletId])} twClassName="py-3">
            {strings('rewards.settings.show_more', { count: item.count })}
          </TextButton>
        );
      case 'offDevice':
        return <OffDeviceAccounts accounts={offDevice} />;
      case 'referredByCode':
        return (
          <ListItem
            variant={ListItemVariant.OneLine}
            title={strings('rewards.referral.referred_by')}
            value={referredByCode}
          />
        );
      case 'optOut':
        return <OptOutRow />;
      case 'environmentToggle':
        return <EnvironmentRow />;
    }
  };

  return (
    <Screen
      title={strings('rewards.settings.title')}
      onBack={goBack}
      isScrollable={false}
      hasGutter={false}
      testID="rewards-settings-view"
    >
      <RecycledList
        data={items}
        keyExtractor={getSettingsItemKey}
        getItemType={({ type }) => type}
        renderItem={({ item }) => draw(item)}
        extraData={[offDevice, referredByCode, openWallets]}
        contentContainerStyle={tw('px-6 pb-8')}
        ListHeaderComponent={
          <View style={tw('gap-4')}>
            <RewardSettingsAccountGroupList wallets={wallets} isLoading={!isKnown} />
            {isKnown ? null : hasError ? <SectionFailure onRetry={refetch} /> : <ListSkeleton />}
          </View>
        }
      />
    </Screen>
  );
}

/** Shows the subscription's accounts that are not in this wallet. */
function OffDeviceAccounts({ accounts }: { accounts: readonly string[] }) {
  const tw = useTailwind();
  const hidden = accounts.length - SHOWN_OFF_DEVICE;
  return (
    <View style={tw('gap-1 pt-4')} testID="rewards-off-device">
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('rewards.settings.off_device')}
      </Text>
      {accounts.slice(0, SHOWN_OFF_DEVICE).map((id) => (
        <Text key={id} fontFamily={FontFamily.Mono} twClassName="py-2">
          {renderShortAddress(id.slice(id.lastIndexOf(':') + 1))}
        </Text>
      ))}
      {hidden > 0 ? (
        <Text variant={TextVariant.BodySm}>{strings('rewards.settings.more', { count: hidden })}</Text>
      ) : null}
    </View>
  );
}

function listWallet({ id, name, groups }: WalletOfGroups, isOpen: boolean): SettingsListItem[] {
  const shown = isOpen ? groups : groups.slice(0, SHOWN_GROUPS);
  const rest = groups.length - shown.length;
  return [
    { type: 'wallet', walletItem: { wallet: { id, name } } },
    ...shown.map((accountGroup) => ({ type: 'accountGroup', accountGroup }) as const),
    ...(rest > 0 ? [{ type: 'showMore', walletId: id, count: rest } as const] : []),
  ];
}

type SummaryProps = { wallets: readonly WalletOfGroups[]; isLoading: boolean };

/** Shows how many accounts take part, above the list of all. */
function RewardSettingsAccountGroupList({ wallets, isLoading }: SummaryProps) {
  const tw = useTailwind();
  const groups = wallets.flatMap((wallet) => wallet.groups);
  const linkedAccounts = groups.reduce((sum, { optedInAccounts }) => sum + optedInAccounts.length, 0);
  const totalAccounts = groups.reduce((sum, group) => sum + group.optedOutAccounts.length, linkedAccounts);
  return (
    <View style={tw('gap-2')} testID="rewards-settings-header">
      <Text variant={TextVariant.HeadingMd}>{strings('rewards.settings.subtitle')}</Text>
      <Text color={TextColor.TextAlternative}>{strings('rewards.settings.description')}</Text>
      <LinkedAccountsSummary linkedAccounts={linkedAccounts} totalAccounts={totalAccounts} isLoading={isLoading} />
    </View>
  );
}

/** Links all accounts in one operation, which can be stopped and resumed. */
function LinkedAccountsSummary({
  linkedAccounts,
  totalAccounts,
  isLoading,
}: {
  linkedAccounts: number;
  totalAccounts: number;
  isLoading: boolean;
}) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const { status, total, linked, failed } = useSelector(({ rewards }: RootState) => rewards.bulkLink);
  const isRunning = status === 'running';
  const canLink = !isLoading && linkedAccounts < totalAccounts;
  if (isLoading && !isRunning) return null;

  const done = linked + failed;
  const words = isRunning
    ? strings('rewards.settings.linking', { done, total: total ?? '…' })
    : strings('rewards.settings.linked', { linked: linkedAccounts, total: totalAccounts });
  const note =
    status === 'interrupted' && canLink
      ? strings('rewards.settings.interrupted')
      : (status === 'failed' || (status === 'completed' && failed > 0)) && canLink
        ? strings('rewards.settings.some_failed')
        : undefined;
  const begin = () => {
    trackRewardsButton('link_all_accounts');
    dispatch(status === 'interrupted' ? resumeBulkLink() : startBulkLink());
  };
  return (
    <View style={tw('gap-3 pt-3')}>
      <ProgressRuler
        progress={isRunning ? (total ? done / total : 0) : totalAccounts > 0 ? linkedAccounts / totalAccounts : 0}
        size="sm"
        accessibilityLabel={strings('rewards.settings.subtitle')}
        accessibilityValueText={words}
      />
      <Text variant={TextVariant.BodySm} testID="rewards-linked-summary">
        {words}
      </Text>
      {note ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {note}
        </Text>
      ) : null}
      {isRunning ? (
        <Button
          variant={ButtonVariant.Secondary}
          size={ButtonSize.Md}
          isFullWidth
          onPress={() => dispatch(cancelBulkLink())}
          testID="rewards-stop-linking"
        >
          {strings('rewards.settings.stop')}
        </Button>
      ) : canLink ? (
        <Button size={ButtonSize.Md} isFullWidth onPress={begin} testID="rewards-link-all">
          {strings(status === 'interrupted' ? 'rewards.settings.resume' : 'rewards.settings.link_all')}
        </Button>
      ) : null}
    </View>
  );
}

function AccountGroupRow({ group }: { group: AccountGroupWithOptInStatus }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { id, name, optedInAccounts, optedOutAccounts } = group;
  const total = optedInAccounts.length + optedOutAccounts.length;
  const isWhole = optedOutAccounts.length === 0;
  return (
    <ListItem
      title={name}
      description={
        isWhole
          ? strings('rewards.settings.group_linked')
          : strings('rewards.settings.linked', { linked: optedInAccounts.length, total })
      }
      value={isWhole ? undefined : strings('rewards.settings.link')}
      valueProps={{ color: TextColor.PrimaryDefault }}
      onPress={() =>
        navigate(MODAL.ROOT_MODAL_FLOW, {
          screen: MODAL.REWARDS_OPT_IN_ACCOUNT_GROUP,
          params: { accountGroupId: id },
        })
      }
      testID={`rewards-group-${name}`}
    />
  );
}

function OptOutRow() {
  const { navigate } = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const { showToast, RewardsToastOptions } = useRewardsToast();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);

  const optOut = async () => {
    if (!subscriptionId) return;
    dispatch(cancelBulkLink());
    const isOut = await EngineHolder.controllerMessenger
      .call('RewardsController:optOut', subscriptionId)
      .catch(() => false);
    if (!isOut) {
      const title = strings('rewards.settings.opt_out.failed_title');
      return showToast(RewardsToastOptions.error(title, strings('rewards.settings.opt_out.failed_description')));
    }
    showToast(RewardsToastOptions.success(strings('rewards.settings.opt_out.done')));
    dispatch(setCandidateSubscriptionId(null));
  };
  const ask = () =>
    navigate(MODAL.ROOT_MODAL_FLOW, {
      screen: MODAL.REWARDS_BOTTOM_SHEET_MODAL,
      params: {
        title: strings('rewards.settings.opt_out.question'),
        description: strings('rewards.settings.opt_out.description'),
        confirmAction: {
          label: strings('rewards.settings.opt_out.confirm'),
          onPress: () => void optOut(),
          isDanger: true,
        },
        cancelLabel: strings('rewards.settings.opt_out.cancel'),
      },
    });
  return (
    <ListItem
      variant={ListItemVariant.OneLine}
      title={strings('rewards.settings.opt_out.row')}
      titleProps={{ color: TextColor.ErrorDefault }}
      onPress={ask}
      testID="rewards-opt-out"
    />
  );
}
