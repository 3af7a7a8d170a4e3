import { KeyValueRow, KeyValueRowVariant, Skeleton, TextButton, useTailwind } from '@nembra/design-system';
import type { ProcessedNotification } from '@nembra/notification-services-controller';
import { BigNumber } from 'bignumber.js';
import { useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { locale, strings } from '~/locales/i18n';
import { formatAmount, withCurrencySign, withDecimalMark } from '~/util/amounts';
import type { NetworkFees } from '~/util/notifications';
import { onChainAnalyticProperties, trackNotificationEvent } from '../analytics';
import { formatDollars } from '../kinds/amounts';
import { NETWORK_FEE_FIELD_TESTID } from '../testIds';
import { useNetworkFee } from './useNetworkFee';

type FieldProps = { getNetworkFees: () => Promise<NetworkFees>; notification: ProcessedNotification; symbol: string };

const withMark = (amount: string | null) => withDecimalMark(locale, amount ?? '');

/** The transaction's fee. A press shows how it was calculated. */
export function NetworkFeeField({ getNetworkFees, notification, symbol }: FieldProps) {
  const tw = useTailwind();
  const { data, isLoading } = useNetworkFee({ getNetworkFees });
  const [isOpen, setOpen] = useState(false);
  if (isLoading) return <NetworkFeeFieldSkeleton />;

  const dollars = data?.transactionFeeInUsd ?? '';
  // From a thousand on this is formatted text, such as "1.23K".
  const worth = Number.isNaN(Number(dollars))
    ? withCurrencySign(dollars)
    : Number(dollars) > 0 && formatDollars(dollars);
  const toggle = () => {
    setOpen(!isOpen);
    if (!isOpen) {
      trackNotificationEvent(KestlyticsEvents.NOTIFICATION_DETAIL_CLICKED, {
        notification_id: notification.id,
        clicked_item: 'fee_details',
        ...onChainAnalyticProperties(notification),
      });
    }
  };
  return (
    <View testID={NETWORK_FEE_FIELD_TESTID}>
      <KeyValueRow
        keyLabel={strings('notifications.modal.fee')}
        value={
          data
            ? `${formatAmount(locale, new BigNumber(data.transactionFeeInEth))} ${symbol}`
            : strings('notifications.modal.not_available')
        }
      />
      {data ? (
        <>
          {worth ? <NetworkFeeLabelAndValue label="" value={worth} /> : null}
          <TextButton onPress={toggle} aria-expanded={isOpen} twClassName="self-start">
            {strings(isOpen ? 'notifications.modal.fee_less' : 'notifications.modal.fee_more')}
          </TextButton>
          {isOpen ? (
            <View style={tw('pt-2')}>
              <NetworkFeeLabelAndValue label={strings('notifications.modal.gas_limit')} value={data.gasLimit} />
              <NetworkFeeLabelAndValue label={strings('notifications.modal.gas_used')} value={data.gasUsed} />
              <NetworkFeeLabelAndValue label={strings('notifications.modal.base_fee')} value={withMark(data.baseFee)} />
              <NetworkFeeLabelAndValue
                label={strings('notifications.modal.priority_fee')}
                value={withMark(data.priorityFee)}
              />
              <NetworkFeeLabelAndValue
                label={strings('notifications.modal.max_fee')}
                value={withMark(data.maxFeePerGas)}
              />
            </View>
          ) : null}
        </>
      ) : null}
    </View>
  );
}

export function NetworkFeeLabelAndValue({ label, value }: { label: string; value: string | number | null }) {
  return (
    <KeyValueRow
      variant={KeyValueRowVariant.Input}
      keyLabel={label}
      value={value === null || value === '' ? strings('notifications.modal.not_available') : String(value)}
      valueTextProps={{ color: 'text-alternative' }}
    />
  );
}

export function NetworkFeeFieldSkeleton() {
  const tw = useTailwind();
  const { width } = useWindowDimensions();
  return (
    <View style={tw('flex-row items-center gap-2 overflow-hidden pt-2')}>
      <Skeleton width={32} height={45} />
      <Skeleton width={width - 68} height={45} />
    </View>
  );
}
