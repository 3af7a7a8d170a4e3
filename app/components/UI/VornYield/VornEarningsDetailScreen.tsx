import {
  Figure,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  KeyValueRow,
  KeyValueRowVariant,
  ListItem,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import type { VornEarningsLedgerItem, VornPrivatePointsEntry } from '@nembra/vorn-protocol';
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useMaskHeld } from '~/components/UI/VornCommerce';
import { PoolRecordRow } from '~/components/UI/VornPool';
import { LoadNotice, useVornPrivatePoints, VornPage, type VornPageContext } from '~/components/UI/VornProgramme';
import { locale, strings } from '~/locales/i18n';
import { getDecimalMark } from '~/util/amounts';
import { useParams } from '~/util/navigation/navUtils';
import {
  formatPrivateVornAmount,
  formatPrivateYieldValue,
  getVornEarningsLedger,
  getVornPrivatePointsLedger,
} from '~/util/vorn/earning';
import { writeNumberOf } from '~/util/vorn/write-amounts';
import { writeVornTime } from '~/util/vorn/write-time';
import { useVornEarnings, useVornLedgerPage, useVornPoolLedger } from './ledgers';
import { VornEarningsDetailTestIds as IDs } from './testIds';
import {
  EARNINGS_CATEGORIES,
  type EarningsKey,
  formatLedgerAmount,
  formatLedgerEarning,
  getEarningCategoryValue,
  isEarningsKey,
  privateCategorySummary,
  privateEarningsCategory,
  privateEntryLabel,
  sourceLabel,
} from './yieldValues';

type Ledger = Omit<ReturnType<typeof useVornLedgerPage>, 'items'> & { items: unknown[] | undefined };

/** All entries of one kind of earnings, of the daily pool, or of the points that the programme manages. */
export function VornEarningsDetailScreen() {
  const { goBack } = useNavigation();
  const { category = '' } = useParams<{ category?: string }>();
  return (
    <VornPage onBack={goBack} testID={IDs.SCREEN}>
      {(context) => {
        const key = isEarningsKey(category) ? category : undefined;
        if (context.config.accountingMode === 'PRIVATE_POINTS') {
          return <PrivatePointsLedger {...context} category={key} />;
        }
        return key ? <EarningsCategoryScreen {...context} category={key} /> : <VornPoolLedgerScreen {...context} />;
      }}
    </VornPage>
  );
}

type CategoryProps = VornPageContext & { category: EarningsKey };

function EarningsCategoryScreen({ category: key, ...context }: CategoryProps) {
  const { category } = EARNINGS_CATEGORIES[key];
  const { data: summary } = useVornEarnings(context);
  const ledger = useVornLedgerPage(context, category, (config, session, { cursor }) =>
    getVornEarningsLedger(config, session, { category, cursor }),
  );
  return (
    <VornEarningsDetailView
      title={strings(`yield.categories.${key}`)}
      total={getEarningCategoryValue(summary, category)}
      ledger={ledger}
    >
      {ledger.items?.map((item) => (
        <EarningsLedgerRow key={item.id} item={item} />
      ))}
    </VornEarningsDetailView>
  );
}

/** Without a category, the ledger also lists the points that were claimed. */
function PrivatePointsLedger({ category: key, ...context }: VornPageContext & { category?: EarningsKey }) {
  const [expanded, setExpanded] = useState<string>();
  const { data: account } = useVornPrivatePoints(context);
  const ledger = useVornLedgerPage(context, 'PRIVATE_POINTS', (config, session, { cursor }) =>
    getVornPrivatePointsLedger(config, session, cursor),
  );
  const items = ledger.items?.filter(({ entryType }) => !key || entryType === privateEarningsCategory(key));
  const earned = key && privateCategorySummary(account?.categories, key)?.amountUWad;
  return (
    <VornEarningsDetailView
      title={strings(key ? `yield.categories.${key}` : 'vorn_staking.records')}
      total={key && writeNumberOf(formatPrivateYieldValue(earned))}
      ledger={{ ...ledger, items }}
    >
      {items?.map((entry) => (
        <PrivateEntryRow
          key={entry.id}
          entry={entry}
          price={context.config.vornPriceUsdt}
          isExpanded={expanded === entry.id}
          onPress={() => setExpanded(expanded === entry.id ? undefined : entry.id)}
        />
      ))}
    </VornEarningsDetailView>
  );
}

function VornPoolLedgerScreen(context: VornPageContext) {
  const ledger = useVornPoolLedger(context);
  return (
    <VornEarningsDetailView title={strings('vorn_pool.title')} ledger={ledger}>
      {ledger.items?.map((record) => (
        <PoolRecordRow key={record.id} record={record} config={context.config} />
      ))}
    </VornEarningsDetailView>
  );
}

type DetailViewProps = { title: string; total?: string; ledger: Ledger; children: ReactNode };

function VornEarningsDetailView({ title, total, ledger, children }: DetailViewProps) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  const { items, isError, isFetching, refetch, isIndexing, hasMore, isLoadingMore, loadMore } = ledger;
  // The programme can also say in words that there is no amount yet.
  const [amount = '', unit] = total && /\d/.test(total) ? total.split(' ') : [total];
  return (
    <View style={tw('gap-4')}>
      <Text variant={total ? TextVariant.BodyMd : TextVariant.PageHeading} accessibilityRole="header">
        {title}
      </Text>
      {total ? (
        <Figure
          amount={maskHeld(amount)}
          unit={unit}
          hasQuietDecimals
          decimalMark={getDecimalMark(locale)}
          testID={IDs.TOTAL}
        />
      ) : null}
      <LoadNotice data={items} isError={isError} isFetching={isFetching} refetch={refetch} />
      {isIndexing ? <Text color={TextColor.TextAlternative}>{strings('yield.ledger.indexing')}</Text> : null}
      {items?.length === 0 && !hasMore ? (
        <Text color={TextColor.TextAlternative}>{strings('yield.ledger.none')}</Text>
      ) : null}
      <View>{children}</View>
      {hasMore ? (
        <TextButton isDisabled={isLoadingMore} onPress={loadMore} testID={IDs.MORE}>
          {strings('yield.ledger.more')}
        </TextButton>
      ) : null}
    </View>
  );
}

/** On a small phone, one line would cut off the time zone. */
const TWO_LINES = { numberOfLines: 2 };

function EarningsLedgerRow({ item }: { item: VornEarningsLedgerItem }) {
  const maskHeld = useMaskHeld();
  const amount = writeNumberOf(formatLedgerAmount(item));
  const earning = writeNumberOf(formatLedgerEarning(item));
  return (
    <ListItem
      title={sourceLabel(item)}
      description={writeVornTime(item.occurredAt)}
      descriptionProps={TWO_LINES}
      value={maskHeld(amount)}
      subvalue={earning === amount ? undefined : maskHeld(earning)}
      testID={IDs.ENTRY + item.id}
    />
  );
}

type PrivateEntryRowProps = {
  entry: VornPrivatePointsEntry;
  price: string | undefined;
  isExpanded: boolean;
  onPress(): void;
};

function PrivateEntryRow({ entry, price, isExpanded, onPress }: PrivateEntryRowProps) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  return (
    <Touchable
      accessibilityRole="button"
      aria-expanded={isExpanded}
      onPress={onPress}
      pressedStyle={tw('opacity-50')}
      testID={IDs.ENTRY + entry.id}
      style={tw('py-3')}
    >
      <View style={tw('flex-row items-center gap-3')}>
        <Icon name={isExpanded ? 'ArrowUp' : 'ArrowDown'} size={IconSize.Md} color={IconColor.IconAlternative} />
        <View style={tw('flex-1')}>
          <Text fontWeight={FontWeight.Medium} numberOfLines={2}>
            {privateEntryLabel(entry)}
          </Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {writeVornTime(entry.occurredAt)}
          </Text>
        </View>
        <View style={tw('items-end')}>
          <Text fontWeight={FontWeight.Medium} numberOfLines={2} adjustsFontSizeToFit minimumFontScale={0.8}>
            {maskHeld(writeNumberOf(formatPrivateVornAmount(entry.amountUWad, price, 6)))}
          </Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('private_points.posted')}
          </Text>
        </View>
      </View>
      {isExpanded ? (
        <View style={tw('pl-9 pt-2')}>
          <KeyValueRow
            variant={KeyValueRowVariant.Input}
            keyLabel={strings('yield.ledger.record_value')}
            value={maskHeld(writeNumberOf(formatPrivateYieldValue(entry.amountUWad, 18)))}
          />
          <KeyValueRow
            variant={KeyValueRowVariant.Input}
            keyLabel={strings('yield.ledger.record_id')}
            value={entry.id}
          />
        </View>
      ) : null}
    </Touchable>
  );
}
