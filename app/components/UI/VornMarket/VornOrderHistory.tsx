import { FontWeight, Text, TextButton, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import {
  getVornPaymentLegs,
  isVornPaymentLegPaid,
  type VornOrder,
  type VornPaymentLeg,
  VornPaymentLegStatus,
  type VornPublicConfig,
} from '@nembra/vorn-protocol';
import { View } from 'react-native';
import { getStatusTone, useMaskHeld, writeAmount } from '~/components/UI/VornCommerce';
import { CollapsibleSection, LoadNotice, type VornPageContext, VornTokenIcon } from '~/components/UI/VornProgramme';
import { strings, type TextKey } from '~/locales/i18n';
import { writeVornTime } from '~/util/vorn/write-time';
import { VornMarketSelectorsIDs as IDs } from './testIds';
import { useVornOrderHistory } from './useVornOrderHistory';

/** All orders of the wallet, with their payments. */
export function VornOrderHistory(props: VornPageContext) {
  return (
    <CollapsibleSection label={strings('ecosystem.performance.history')} testID={IDs.HISTORY}>
      <Orders {...props} />
    </CollapsibleSection>
  );
}

function Orders(props: VornPageContext) {
  const tw = useTailwind();
  const { orders, isLoaded, hasMore, loading, loadingMore, failed, load, loadMore } = useVornOrderHistory(props);
  return (
    <View style={tw('gap-6')}>
      <LoadNotice data={isLoaded || undefined} isError={failed} isFetching={loading} refetch={load} />
      {isLoaded && orders.length === 0 ? (
        <Text color={TextColor.TextAlternative}>{strings('ecosystem.performance.history_none')}</Text>
      ) : null}
      {orders.map((order) => (
        <Order key={order.id} order={order} config={props.config} />
      ))}
      {hasMore ? (
        <TextButton isDisabled={loadingMore} onPress={loadMore}>
          {strings('yield.ledger.more')}
        </TextButton>
      ) : null}
    </View>
  );
}

function Order({ order, config }: { order: VornOrder; config: VornPublicConfig }) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  const known = ORDER_KEYS.get(order.status);
  const isDone = getStatusTone(order.status) === 'success';
  return (
    <View style={tw('gap-3')} testID={`vorn-history-order-${order.id}`}>
      <View>
        <View style={tw('flex-row justify-between gap-4')}>
          <Text fontWeight={FontWeight.Medium}>
            {`${maskHeld(writeAmount(order.vornAmount, config.vornDecimals))} VORN`}
          </Text>
          <Text variant={TextVariant.BodySm} color={isDone ? TextColor.SuccessDefault : TextColor.TextAlternative}>
            {known ? strings(known) : order.status}
          </Text>
        </View>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {writeVornTime(order.createdAt)}
        </Text>
      </View>
      {getVornPaymentLegs(order).map((leg) => (
        <PaymentLegRow key={leg.assetId} leg={leg} order={order} config={config} />
      ))}
    </View>
  );
}

type PaymentLegRowProps = { leg: VornPaymentLeg; order: VornOrder; config: VornPublicConfig };

function PaymentLegRow({ leg, order, config }: PaymentLegRowProps) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  const { assetId, symbol, decimals, amountRaw, valueUsdtRaw, txHash } = leg;
  return (
    <View style={tw('flex-row gap-3')} testID={`vorn-history-leg-${order.id}-${assetId}`}>
      <VornTokenIcon symbol={assetId} size="sm" />
      <View style={tw('flex-1')}>
        <View style={tw('flex-row flex-wrap justify-between gap-x-4')}>
          <Text variant={TextVariant.BodySm}>{`${maskHeld(writeAmount(amountRaw, decimals))} ${symbol}`}</Text>
          <Text
            variant={TextVariant.BodySm}
            color={isVornPaymentLegPaid(leg) ? TextColor.SuccessDefault : TextColor.TextAlternative}
          >
            {`${maskHeld(writeAmount(valueUsdtRaw, config.usdtDecimals))} USDT, ${formatPaymentStatus(leg)}`}
          </Text>
        </View>
        {txHash ? (
          <Text
            variant={TextVariant.BodyXs}
            color={TextColor.TextAlternative}
            selectable
            testID={`vorn-history-hash-${order.id}-${assetId}`}
          >
            {txHash}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

const ORDER_KEYS = new Map<string, TextKey>(
  Object.entries({
    WAITING_PAYMENT: 'ecosystem.order.status.unpaid',
    POWER_FUNDED: 'ecosystem.order.status.opening',
    COMPLETED: 'ecosystem.order.status.done',
    CANCELLED: 'ecosystem.order.status.cancelled',
    EXPIRED: 'ecosystem.order.status.expired',
    REFUNDED: 'ecosystem.order.status.refunded',
  } as const),
);
const LEG_KEYS = new Map<string | undefined, TextKey>([
  [VornPaymentLegStatus.Refunded, 'ecosystem.order.status.refunded'],
  [VornPaymentLegStatus.Confirming, 'ecosystem.performance.history_submitted'],
]);

export function formatPaymentStatus(leg: VornPaymentLeg): string {
  const known = LEG_KEYS.get(leg.status);
  if (known) return strings(known);
  if (isVornPaymentLegPaid(leg)) return strings('ecosystem.performance.history_confirmed');
  if (leg.status === 'FAILED') return strings('ecosystem.performance.history_failed');
  return strings(
    leg.txHash ? 'ecosystem.performance.history_submitted' : 'ecosystem.performance.history_not_submitted',
  );
}
