import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { useSelector, useStore } from 'react-redux';
import { ActivityListItemRow, type ActivityRowProps } from '~/components/UI/Activity';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { getOrderById, getOrders } from '~/selectors/fiatOrders';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { writeMoney } from '../formatOrder';
import { getStatusColorAndText } from '../list/getStatusColorAndText';
import { openOrder } from '../list/OrdersList';
import { OrderTokenAvatar } from '../OrderTokenAvatar';
import { useSalePayment } from '../sale/useSalePayment';
import type { RampActivityRecord } from './useRampActivityItems';

/** An order in the activity list. It opens the order's details. */
export function RampActivityRow({ item, index }: ActivityRowProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const isHidden = useSelector(selectPrivacyMode);
  const { entry, order } = (item.raw as { data: RampActivityRecord }).data;
  const open = useCallback(() => openOrder(entry, getOrders(store.getState()), navigate), [entry, navigate, store]);
  const words = order.isSale ? 'sell' : 'buy';
  const [, status] = getStatusColorAndText(order.status, words);
  // The provider notices the crypto of a sale only later.
  const hasSent = useSalePayment(useSelector((state: RootState) => getOrderById(state, entry.id))).status === 'sent';
  // An unpaid order is not in progress: the user has to pay first.
  const isUnpaid = !hasSent && (order.status === 'CREATED' || order.status === 'PRECREATED');
  const paid = writeMoney(order.fiatAmount, order);
  return (
    <ActivityListItemRow
      item={item}
      index={index}
      onPress={open}
      avatar={<OrderTokenAvatar symbol={order.cryptoSymbol} assetId={order.assetId} size="lg" />}
      content={{
        subtitle: isUnpaid ? strings(`ramps_order_details.stage.${words}.ordered`) : (order.provider ?? status),
        secondaryAmount: paid && isHidden ? maskOf(SensitiveTextLength.Short) : paid,
      }}
    />
  );
}
