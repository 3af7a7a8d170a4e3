import {
  BannerAlert,
  BannerAlertSeverity,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { canTakeVornOut } from '~/core/VornEarning';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { PoolRecordRow } from './PoolRecordRow';
import { VornPoolSelectorsIDs as IDs } from './testIds';
import type { VornDailyPoolInUse } from './useVornDailyPool';

type PoolRecordsProps = { config: VornPublicConfig; dailyPool: VornDailyPoolInUse };

/** The full list has its own page, except that of an older pool, which is shown here. */
const NEWEST = 4;

/** The latest deposits into the pool and withdrawals from it, newest first. */
export function PoolRecords({ config, dailyPool }: PoolRecordsProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<{ navigate(name: string, params?: object): void }>();
  const { pool, metadata, records, recordsError, recordsIndexing, recordsLoaded, recordsNextCursor } = dailyPool;
  if (!metadata) return null;
  const hasOwnPage = canTakeVornOut(metadata);
  return (
    <View style={tw('gap-3')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('vorn_staking.records')}
      </Text>
      {recordsIndexing ? <Text color={TextColor.TextAlternative}>{strings('yield.ledger.indexing')}</Text> : null}
      {recordsError ? (
        <BannerAlert
          severity={BannerAlertSeverity.Warning}
          description={strings(dailyPool.recordsSessionRejected ? 'vorn.missing_session' : 'vorn.load_failed')}
          actionButtonLabel={strings('vorn.try_again')}
          actionButtonOnPress={() => pool.loadRecords(metadata)}
          actionButtonProps={{ isLoading: dailyPool.recordsRefreshing }}
        />
      ) : null}
      {recordsLoaded && records.length === 0 ? (
        <Text color={TextColor.TextAlternative}>{strings('yield.ledger.none')}</Text>
      ) : null}
      {(hasOwnPage ? records.slice(0, NEWEST) : records).map((record) => (
        <PoolRecordRow key={record.id} record={record} config={config} />
      ))}
      {hasOwnPage ? (
        <TextButton
          onPress={() => navigate(RouteNames.VORN_EARNINGS_DETAIL, { category: 'daily_pool' })}
          testID={IDs.RECORDS}
        >
          {strings('vorn_pool.all_records')}
        </TextButton>
      ) : recordsNextCursor ? (
        <TextButton
          isDisabled={dailyPool.recordsLoadingMore}
          onPress={() => pool.loadRecords(metadata, recordsNextCursor)}
        >
          {strings('yield.ledger.more')}
        </TextButton>
      ) : null}
    </View>
  );
}
