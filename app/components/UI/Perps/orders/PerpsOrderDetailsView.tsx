import {
  Button,
  ButtonRow,
  HeaderStandard,
  KeyValueRow,
  KeyValueSelect,
  Screen,
  SectionDivider,
  TabEmptyState,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, PERPS_EVENT_VALUE, type PerpsOrder } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { useLeaveOnSwitch } from '../frame/useLeaveOnSwitch';
import { usePerpsLiveOrders } from '../hooks/usePerpsLiveAccount';
import { usePerpsOrderFees } from '../hooks/usePerpsOrderFees';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { PerpsOrderDetailsViewSelectorsIDs as ids } from '../testIds';
import { toPerpsEntryAttribution } from '../trading/derivePerpsTradeAction';
import { usePerpsTrading } from '../trading/usePerpsTrading';
import { EditOrderSheet } from './EditOrderSheet';
import { getOrderDetailTexts, readPrice } from './orderDetailTexts';
import { buildDisplayOrdersWithSyntheticTpsl } from './orderDisplay';
import { isLimitOrderEditable } from './orderRules';

export type OrderDetailsParams = { order: PerpsOrder };

/** An open order's details, with buttons to change or cancel it. */
export function PerpsOrderDetailsView() {
  useLeaveOnSwitch();
  const tw = useTailwind();
  const mask = useMask();
  const navigation = useNavigation();
  const { order: given } = useParams<OrderDetailsParams>();
  const { orders, isInitialLoading } = usePerpsLiveOrders({ throttleMs: 500 });
  const { cancelOrder } = usePerpsTrading();
  const [isCancelling, setCancelling] = useState(false);
  const [editing, setEditing] = useState<'price' | 'size'>();
  const [isSending, setSending] = useState(false);
  const open = buildDisplayOrdersWithSyntheticTpsl(orders).find(({ orderId }) => orderId === given.orderId);
  const order = open ?? given;
  const { symbol, orderType } = order;
  const live = readPrice(usePerpsLivePrices({ symbols: [symbol], throttleMs: 1_000 })[symbol]?.price);
  const effectivePrice =
    (order.isTrigger ? readPrice(order.triggerPrice) : undefined) ?? readPrice(order.price) ?? live;
  const texts = getOrderDetailTexts(order, effectivePrice);
  const amount = Math.abs(Number(order.size)) * (effectivePrice ?? 0);
  const { totalFee } = usePerpsOrderFees({ symbol, orderType, isMaker: orderType === 'limit', amount });
  const name = getPerpsDisplaySymbol(symbol);
  // An order with exits is missing from the book for a moment while it is replaced.
  const isGone = !open && !isInitialLoading && !isCancelling && !isSending;

  const cancel = async () => {
    setCancelling(true);
    const source = PERPS_EVENT_VALUE.SOURCE.TRADE_SCREEN;
    const trackingData = { totalFee, marketPrice: effectivePrice ?? 0, source, ...toPerpsEntryAttribution({ source }) };
    const { success } = await cancelOrder(order, trackingData);
    if (success) goBackIfFocused(navigation);
    else setCancelling(false);
  };

  if (isGone) {
    return (
      <Screen title={strings('perps.order_details.title')} onBack={navigation.goBack} testID={ids.CONTAINER}>
        <View style={tw('flex-1 items-center justify-center')}>
          <TabEmptyState description={strings('perps.order_details.gone')} />
        </View>
      </Screen>
    );
  }
  const isEditable = isLimitOrderEditable(order);
  return (
    <View style={tw('flex-1')}>
      <Screen
        header={<HeaderStandard title={strings('perps.order_details.title')} onBack={navigation.goBack} />}
        testID={ids.CONTAINER}
        footer={
          <ButtonRow>
            <Button
              isFullWidth
              variant="secondary"
              isLoading={isCancelling}
              // The future exits of an order do not exist yet, so they cannot be cancelled.
              isDisabled={order.isSynthetic || isSending}
              onPress={() => void cancel()}
              testID={ids.CANCEL_BUTTON}
            >
              {strings('perps.order_details.cancel')}
            </Button>
          </ButtonRow>
        }
      >
        <View style={tw('flex-row items-center gap-4 pb-6')}>
          <PerpsAssetLogo symbol={symbol} />
          <View style={tw('flex-1')}>
            <Text variant={TextVariant.HeadingMd}>{name}</Text>
            <Text color={TextColor.TextAlternative}>{texts.orderTypeLabel}</Text>
          </View>
        </View>
        <SectionDivider />
        {isEditable ? (
          <>
            <KeyValueSelect
              keyLabel={strings('perps.order_details.price')}
              value={texts.priceText}
              onPress={() => setEditing('price')}
              testID={`${ids.EDIT_BUTTON}-price`}
            />
            <KeyValueSelect
              keyLabel={strings('perps.order_details.size')}
              value={mask(texts.originalSizeInUSDText)}
              onPress={() => setEditing('size')}
              testID={`${ids.EDIT_BUTTON}-size`}
            />
          </>
        ) : (
          <>
            <KeyValueRow keyLabel={strings('perps.order_details.price')} value={texts.priceText} />
            <KeyValueRow keyLabel={strings('perps.order_details.size')} value={mask(texts.originalSizeInUSDText)} />
          </>
        )}
        {texts.filledText ? (
          <KeyValueRow keyLabel={strings('perps.order_details.filled')} value={mask(texts.filledText)} />
        ) : null}
        {texts.triggerCondition ? (
          <KeyValueRow keyLabel={strings('perps.order_details.trigger')} value={texts.triggerCondition} />
        ) : null}
        {texts.takeProfitPriceText ? (
          <KeyValueRow keyLabel={strings('perps.tpsl.take_profit')} value={texts.takeProfitPriceText} />
        ) : null}
        {texts.stopLossPriceText ? (
          <KeyValueRow keyLabel={strings('perps.tpsl.stop_loss')} value={texts.stopLossPriceText} />
        ) : null}
        <KeyValueRow keyLabel={strings('perps.order_details.reduce_only')} value={texts.reduceOnlyText} />
        <KeyValueRow keyLabel={strings('perps.order_details.date')} value={texts.dateString} />
      </Screen>
      {editing && isEditable ? (
        <EditOrderSheet
          order={order}
          field={editing}
          onClose={() => setEditing(undefined)}
          // The changed order has a new id, so this page no longer matches it.
          onEdited={() => goBackIfFocused(navigation)}
          onSending={setSending}
        />
      ) : null}
    </View>
  );
}
