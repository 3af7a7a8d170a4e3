/*
 * Lists a VIP's trades, a page at a time, inside the forced dark theme. usePagedRewards asks the
 * rewards controller for pages through fetchPage, toVipListItems mixes day headers into the
 * transactions it returns, and the list then picks a renderer by the kind of item and the type of
 * trade. The skeleton and the empty text take the place of missing rows, while a failure goes in
 * the footer, so rows that are already there stay on screen.
 */
import {
  AvatarIcon,
  type IconName,
  ListItem,
  Screen,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { VipTransaction } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { EngineHolder } from '~/core/Engine/holder';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { usePagedRewards } from '../hooks/usePagedRewards';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { RewardsErrorBanner } from '../parts/banners';
import { formatUsd } from '../utils/formatUtils';
import { ForcedDarkThemeProvider } from './ForcedDarkThemeProvider';
import { toVipListItems } from './toVipListItems';

export const REWARDS_VIP_TRANSACTIONS_VIEW_TEST_IDS = {
  SKELETON: 'rewards-vip-transactions-skeleton',
  EMPTY: 'rewards-vip-transactions-empty',
} as const;
const ids = REWARDS_VIP_TRANSACTIONS_VIEW_TEST_IDS;

/**
 * Declared outside the component so that it is the same function on each render and
 * usePagedRewards never receives a new one.
 */
const fetchPage = (subscriptionId: string, cursor: string | null) =>
  EngineHolder.controllerMessenger.call('RewardsController:getVipTransactions', {
    subscriptionId,
    type: 'ALL',
    cursor,
  });

/** Shows the trades that count for a VIP, by day. */
export function RewardsVipTransactionsView() {
  // A hook sees only the providers above the component that calls it. The list is therefore a
  // child of its own: hooks called here would run outside the dark theme.
  return (
    <ForcedDarkThemeProvider>
      <VipTransactions />
    </ForcedDarkThemeProvider>
  );
}

function VipTransactions() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { items, hasMore, isLoading, hasError, loadMore, refetch } = usePagedRewards(fetchPage);
  useTrackRewardsPageView({ page_type: 'vip_transactions' });
  // A retry continues where the list stopped if there are rows and more to come, and starts over
  // otherwise. With 20 rows and hasMore true it calls loadMore; with 0 rows it calls refetch.
  const failure = hasError ? (
    <RewardsErrorBanner
      title={strings('rewards.vip_transactions.error_title')}
      description={strings('rewards.vip_transactions.error_description')}
      confirmButtonLabel={strings('rewards.vip_transactions.retry_button')}
      onConfirm={items.length > 0 && hasMore ? loadMore : refetch}
    />
  ) : null;
  // Headers use their label as key, so a label may occur only once, which holds while trades of
  // one day are adjacent. After a failure onEndReached is off: the end of the list stays in view,
  // and only the banner's button should ask again. The empty slot checks hasError first, so the
  // banner is not joined by a skeleton or by the text for no trades.
  return (
    <Screen title={strings('rewards.vip_transactions.title')} onBack={goBack} isScrollable={false} hasGutter={false}>
      <RecycledList
        data={toVipListItems(items)}
        keyExtractor={(item) => (item.kind === 'date-header' ? item.label : item.transaction.id)}
        getItemType={({ kind }) => kind}
        renderItem={({ item }) =>
          item.kind === 'date-header' ? (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pt-4">
              {item.label}
            </Text>
          ) : item.transaction.type === 'SWAP' ? (
            <VipSwapTransactionRow {...item} />
          ) : (
            <VipPerpsTransactionRow {...item} />
          )
        }
        contentContainerStyle={tw('px-6 pb-8')}
        onEndReached={hasError ? undefined : loadMore}
        onEndReachedThreshold={0.5}
        ListEmptyComponent={
          hasError ? null : isLoading ? (
            <VipSkeleton />
          ) : (
            <Text color={TextColor.TextAlternative} twClassName="pt-12 text-center" testID={ids.EMPTY}>
              {strings('rewards.vip_transactions.empty_title')}
            </Text>
          )
        }
        ListFooterComponent={failure}
      />
    </Screen>
  );
}

/**
 * The index counts transactions without the headers, and serves only for the test id of the row.
 */
type RowProps = { transaction: VipTransaction; index: number };

const VipSwapTransactionRow = (props: RowProps) => <VipTransactionRow {...props} iconName="SwapVertical" />;
const VipPerpsTransactionRow = (props: RowProps) => <VipTransactionRow {...props} iconName="Candlestick" />;

/**
 * Amounts are formatted first, then masked, and only then put into the translated sentence, so the
 * words around them stay readable. The title is shown as it comes.
 */
function VipTransactionRow({ transaction, index, iconName }: RowProps & { iconName: IconName }) {
  const mask = useMask();
  const { title, volumeUsd, feeUsd, feeSavedUsd } = transaction;
  return (
    <ListItem
      avatar={<AvatarIcon iconName={iconName} />}
      title={title}
      description={strings('rewards.vip_transactions.fee', { fee: mask(formatUsd(feeUsd)) })}
      value={mask(formatUsd(volumeUsd))}
      subvalue={strings('rewards.vip_transactions.saved', { amount: mask(formatUsd(feeSavedUsd)) })}
      testID={`vip-transaction-row-${index}`}
    />
  );
}

/**
 * One short bar stands for a day header and five taller ones for rows. The letters are only React
 * keys.
 */
function VipSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-8 pt-4')} testID={ids.SKELETON}>
      <Skeleton height={14} width={96} />
      {['a', 'b', 'c', 'd', 'e'].map((key) => (
        <Skeleton key={key} height={40} />
      ))}
    </View>
  );
}
