import { ListItem, Screen, TabEmptyState, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { goToBuy } from '~/components/UI/Ramp';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { FiatOrder } from '~/reducers/fiatOrders';
import { getOrders } from '~/selectors/fiatOrders';
import { selectRampsOrders } from '~/selectors/rampsController';
import { type DisplayOrder, mergeDisplayOrders, RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { writeCrypto, writeMoney } from '../formatOrder';
import {
  createDepositOrderDetailsNavDetails,
  createOrderDetailsNavDetails,
  createRampsOrderDetailsNavDetails,
} from '../navigation';
import { OrderTokenAvatar } from '../OrderTokenAvatar';
import { type OrderFacts, readFiatOrder, readRampsOrder } from '../orderFacts';
import { getOrderRowCryptoAmountTestId, getOrderRowFiatAmountTestId, getOrderRowTestId } from '../testIds';
import { getStatusColorAndText } from './getStatusColorAndText';

type Row = DisplayOrder & { order: OrderFacts };

/** All purchases and sales for cash, the newest first. */
export function OrdersList() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const legacyOrders = useSelector(getOrders);
  const rampsOrders = useSelector(selectRampsOrders);
  const rows = useMemo(() => {
    const legacy = new Map(legacyOrders.map((order) => [order.id, readFiatOrder(order)]));
    const v2 = new Map(rampsOrders.map((order) => [order.providerOrderId, readRampsOrder(order)]));
    return mergeDisplayOrders(legacyOrders, rampsOrders).flatMap((entry): Row[] => {
      const order = (entry.source === 'v2' ? v2 : legacy).get(entry.id);
      return order ? [{ ...entry, order }] : [];
    });
  }, [legacyOrders, rampsOrders]);

  return (
    <Screen title={strings('ramps_order_details.list.title')} onBack={goBack} isScrollable={false} hasGutter={false}>
      {rows.length === 0 ? (
        <TabEmptyState
          twClassName="self-center px-6"
          description={strings('ramps_order_details.list.empty')}
          actionButtonText={strings('ramps_order_details.list.buy')}
          onAction={() => void goToBuy(undefined, { surface: RAMPS_BUY_CUF_SURFACE.ORDERS_LIST })}
        />
      ) : (
        <RecycledList
          data={rows}
          keyExtractor={({ source, id }) => `${source}-${id}`}
          renderItem={({ item }) => (
            <View style={tw('px-6')}>
              <OrderRow {...item} onPress={() => openOrder(item, legacyOrders, navigate)} />
            </View>
          )}
        />
      )}
    </Screen>
  );
}

function OrderRow({ source, id, order, onPress }: Row & { onPress(): void }) {
  const { assetId, cryptoSymbol, isSale, status } = order;
  const [color, text] = getStatusColorAndText(status, isSale ? 'SELL' : 'BUY');
  const mask = useMask();
  const amount = writeCrypto(order);
  const money = writeMoney(order.fiatAmount, order);
  return (
    <ListItem
      testID={getOrderRowTestId(source, id)}
      onPress={onPress}
      avatar={<OrderTokenAvatar symbol={cryptoSymbol} assetId={assetId} size="lg" />}
      title={describeOrder(order)}
      description={text}
      descriptionProps={{ color }}
      value={amount ? `${mask(amount)} ${cryptoSymbol}` : '…'}
      valueProps={{ testID: getOrderRowCryptoAmountTestId(source, id) }}
      subvalue={money && mask(money)}
      subvalueProps={{ testID: getOrderRowFiatAmountTestId(source, id) }}
    />
  );
}

/** Says "bought" or "sold" only for a completed order. */
function describeOrder({ cryptoSymbol: symbol, isSale, status }: OrderFacts): string {
  if (status !== 'COMPLETED') return strings(`fiat_on_ramp_aggregator.${isSale ? 'sell' : 'buy'}_symbol`, { symbol });
  return strings(`ramps_order_details.list.${isSale ? 'sold' : 'bought'}`, { symbol });
}

/** Opens the details screen that fits the order's source. */
export function openOrder(
  { source, id }: DisplayOrder,
  legacyOrders: readonly FiatOrder[],
  navigate: NavigationReference['navigate'],
): void {
  if (source === 'v2') {
    navigate(...createRampsOrderDetailsNavDetails({ orderId: id }));
    return;
  }
  const order = legacyOrders.find((one) => one.id === id);
  if (order?.provider === 'DEPOSIT' && order.state === 'CREATED') {
    // This order was started but never placed, so begin a new purchase.
    void goToBuy(undefined, { surface: RAMPS_BUY_CUF_SURFACE.ORDERS_LIST });
  } else if (order?.provider === 'DEPOSIT') navigate(...createDepositOrderDetailsNavDetails({ orderId: id }));
  else if (order?.provider === 'RAMPS_V2') navigate(...createRampsOrderDetailsNavDetails({ orderId: id }));
  else if (order) navigate(...createOrderDetailsNavDetails({ orderId: id }));
}
