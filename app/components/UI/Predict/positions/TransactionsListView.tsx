/*
 * Draws the account's activity as one recycled list, with claimable positions on top and the rest
 * under day labels. The pages of an infinite query are flattened, grouped by groupByDay and turned
 * into a flat array of tagged entries, which drawEntry maps to a label or a row. Reaching the end
 * of the list loads the next page. The footer shows the state of loading, and after a failure it
 * offers the retry. Privacy mode is read once here and passed down to the rows.
 */
import {
  FontWeight,
  SensitiveText,
  Spinner,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { formatCurrencyValue, PredictActivityType, type PredictPositionRecord } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useInfiniteQuery } from '@tanstack/react-query';
import { type ReactNode, useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatFunds, roundFunds } from '../parts/formatFunds';
import { PredictPicture } from '../parts/PredictPicture';
import { predictActivityOptions } from '../queries/predictQueries';
import { usePredictAddress } from '../queries/selectedAccount';
import { getClaimPendingPositionTitle, groupByDay, type PredictTransactionRow } from './history';

export const PREDICT_TRANSACTIONS_VIEW_TEST_IDS = {
  FOOTER_ACTIVITY_INDICATOR: 'predict-transactions-footer-activity-indicator',
  FOOTER_ERROR_STATE: 'predict-transactions-footer-error-state',
  FOOTER_RETRY_BUTTON: 'predict-transactions-footer-retry-button',
} as const;
const ids = PREDICT_TRANSACTIONS_VIEW_TEST_IDS;
const { PREDICT } = RouteNames;

/**
 * The kind selects the drawing in drawEntry and is also the list's item type, so views are
 * recycled only among entries of one kind. Keys share one namespace across the kinds, which is why
 * those of claims carry a prefix.
 */
type Entry =
  | { kind: 'claimPending'; key: string; position: PredictPositionRecord }
  | { kind: 'day'; key: string; label: string }
  | { kind: 'activity'; key: string; activity: PredictTransactionRow };

/** The history of the selected account's bets, sales and claims. Positions that can be claimed come first. */
export function TransactionsListView({ claimPending }: { claimPending: readonly PredictPositionRecord[] }) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const address = usePredictAddress();
  const { navigate } = useNavigation<NavigationReference>();
  const openDetails = (activity: PredictTransactionRow) =>
    navigate(PREDICT.MODALS.ROOT, { screen: PREDICT.ACTIVITY_DETAIL, params: { activity } });
  // The query is disabled until there is an address. A disabled query is neither loading nor
  // failed, so without claimable positions the list then shows its empty text.
  const { data, isLoading, isError, isRefetching, isFetchingNextPage, hasNextPage, fetchNextPage, refetch } =
    useInfiniteQuery({ ...predictActivityOptions({ address: address ?? '' }), enabled: Boolean(address) });
  // Claims get no day label. After them, each day contributes its label and then its rows: one
  // claim and two days with 2 and 1 activities give 1 + (1 + 2) + (1 + 1) = 6 entries. The pages
  // are flattened before grouping, so a day that continues on the next page keeps a single label.
  const entries = useMemo<Entry[]>(
    () => [
      ...claimPending.map((position) => ({ kind: 'claimPending' as const, key: `claim-${position.id}`, position })),
      ...groupByDay(data?.pages.flat() ?? []).flatMap(({ key, label, rows }) => [
        { kind: 'day' as const, key: String(key), label },
        ...rows.map((activity) => ({ kind: 'activity' as const, key: activity.id, activity })),
      ]),
    ],
    [claimPending, data],
  );

  // A failed query can keep isError while it is read again. The last condition lets the spinner
  // replace the error during that time.
  const isWaiting = isLoading || isFetchingNextPage || (isError && isRefetching);
  // The retry depends on what has been loaded. If the first page failed there is no data, and the
  // query is fetched from the start. If a later page failed, the earlier ones are kept and only
  // the next page is requested.
  const footer = isWaiting ? (
    <View style={tw('items-center py-4')} testID={ids.FOOTER_ACTIVITY_INDICATOR}>
      <Spinner />
    </View>
  ) : isError ? (
    <View style={tw('items-center gap-2 py-4')} testID={ids.FOOTER_ERROR_STATE}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('predict.error.description_short')}
      </Text>
      <Touchable
        onPress={() => void (data ? fetchNextPage() : refetch())}
        style={tw('min-h-11 justify-center')}
        testID={ids.FOOTER_RETRY_BUTTON}
      >
        <Text variant={TextVariant.BodySm} color={TextColor.PrimaryDefault}>
          {strings('predict.error.retry')}
        </Text>
      </Touchable>
    </View>
  ) : null;

  // The empty text is left out while waiting and after an error, because the footer already tells
  // the state and the history is not known to be empty.
  return (
    <RecycledList
      data={entries}
      keyExtractor={({ key }) => key}
      getItemType={({ kind }) => kind}
      renderItem={({ item }) => <View style={tw('px-6')}>{drawEntry(item, isHidden, openDetails)}</View>}
      onEndReached={() => {
        // After an error, scrolling does not load again, or each arrival at the end would repeat
        // the failing request; the footer's button does it instead. The isFetchingNextPage check
        // keeps a second request from starting while a page loads.
        if (hasNextPage && !isFetchingNextPage && !isError) void fetchNextPage();
      }}
      ListEmptyComponent={
        isWaiting || isError ? null : (
          <Text variant={TextVariant.BodyMd} color={TextColor.TextAlternative} style={tw('px-6 py-12 text-center')}>
            {strings('predict.transactions.nothing')}
          </Text>
        )
      }
      ListFooterComponent={footer}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={tw('pb-8')}
      testID="predict-transactions-list"
    />
  );
}

function drawEntry(entry: Entry, isHidden: boolean, openDetails: (activity: PredictTransactionRow) => void): ReactNode {
  if (entry.kind === 'day') return <DayLabel>{entry.label}</DayLabel>;
  // A claimable position has no activity to open, so its row gets no onPress. Its title tells the
  // result, and the market's title moves to the second line.
  if (entry.kind === 'claimPending') {
    const { status, title, icon, currentValue } = entry.position;
    return (
      <HistoryRow
        title={getClaimPendingPositionTitle(status)}
        detail={title}
        icon={icon}
        amount={formatFunds(currentValue)}
        isHidden={isHidden}
      />
    );
  }
  const { marketTitle, detail, icon, amountUsd, type } = entry.activity;
  // Only a purchase takes money out, so a buy of 20 becomes -20. Sales and claims keep their sign
  // and pass through roundFunds. showSign then makes the direction visible in the text.
  const moved = type === PredictActivityType.BUY ? -amountUsd : roundFunds(amountUsd);
  return (
    <HistoryRow
      title={marketTitle}
      detail={detail}
      icon={icon}
      amount={formatCurrencyValue(moved, { showSign: true })}
      isHidden={isHidden}
      onPress={() => openDetails(entry.activity)}
    />
  );
}

/**
 * The header role lets screen readers announce the day as a heading.
 */
function DayLabel({ children }: { children: string }) {
  const tw = useTailwind();
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} accessibilityRole="header" style={tw('pt-4')}>
      {children}
    </Text>
  );
}

type RowProps = {
  title: string;
  detail: string;
  icon: string;
  amount: string | undefined;
  isHidden: boolean;
  /**
   * Without it the row is disabled, as for positions that wait to be claimed.
   */
  onPress?: () => void;
};

/**
 * In privacy mode the amount is hidden, but the detail only if it contains a dollar sign: "$20.00
 * on Yes at 41.5¢" is hidden, and "Cashed out at 41.5¢" stays readable.
 */
function HistoryRow({ title, detail, icon, amount, isHidden, onPress }: RowProps) {
  const tw = useTailwind();
  // With enlarged text the amount moves below the title and detail, and both may take as many
  // lines as they need. Otherwise they stand side by side, and title and detail end after two
  // lines.
  const isEnlarged = useIsTextEnlarged();
  return (
    <Touchable
      isDisabled={!onPress}
      onPress={onPress}
      style={tw('min-h-18 flex-row items-center gap-3 py-2')}
      pressedStyle={{ opacity: 0.7 }}
    >
      <PredictPicture image={icon} />
      <View style={tw('flex-1', !isEnlarged && 'flex-row items-center gap-3')}>
        <View style={tw(!isEnlarged && 'flex-1')}>
          <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} numberOfLines={isEnlarged ? undefined : 2}>
            {title}
          </Text>
          <SensitiveText
            isHidden={isHidden && /\$/.test(detail)}
            variant={TextVariant.BodySm}
            color={TextColor.TextAlternative}
            numberOfLines={isEnlarged ? undefined : 2}
          >
            {detail}
          </SensitiveText>
        </View>
        <SensitiveText isHidden={isHidden} variant={TextVariant.BodyMd}>
          {amount}
        </SensitiveText>
      </View>
    </Touchable>
  );
}
