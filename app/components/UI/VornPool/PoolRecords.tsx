import { BannerAlert, BannerAlertSeverity, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PoolRecordRow } from './PoolRecordRow';
import type { VornDailyPoolInUse } from './useVornDailyPool';

type PoolRecordsProps = { config: VornPublicConfig; dailyPool: VornDailyPoolInUse };

/** The full list has its own page. */
const NEWEST = 4;

/** The latest deposits into the pool and withdrawals from it, newest first. */
export function PoolRecords({ config, dailyPool }: PoolRecordsProps) {
  const tw = useTailwind();
  const { pool, metadata, records, recordsError, recordsIndexing, recordsLoaded } = dailyPool;
  if (!metadata) return null;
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
      {records.slice(0, NEWEST).map((record) => (
        <PoolRecordRow key={record.id} record={record} config={config} />
      ))}
    </View>
  );
}
