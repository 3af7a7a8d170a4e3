import { Button } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { RefreshControl } from 'react-native';
import { useSelector } from 'react-redux';
import { ErrorView } from '~/components/UI/Ramp';
import { trackBlockExplorerLinkClicked } from '~/core/Analytics';
import { refreshFiatOrders, trackEvent } from '~/core/Ramps';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { FiatOrder } from '~/reducers/fiatOrders';
import { getOrderById } from '~/selectors/fiatOrders';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { useParams } from '~/util/navigation/navUtils';
import { extractHostname } from '~/util/ramps';
import { createSendTransactionNavDetails } from '../navigation';
import { isSale, readFiatOrder } from '../orderFacts';
import { useSalePayment } from '../sale/useSalePayment';
import { OrderDetailsView } from './OrderDetailsView';
import { useAggregatorOrderNetworkName } from './useAggregatorOrderNetworkName';

/** An order from the aggregator, or from an older provider. */
export function RampOrderDetailsScreen() {
  const { orderId } = useParams<{ orderId: string }>();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const order = useSelector((state: RootState) => getOrderById(state, orderId));
  const payment = useSalePayment(order);
  const analytics = useAnalytics();
  const { isRefreshing, refresh } = useRefresh(refreshFiatOrders);
  useReportOfView(order);

  if (!order) {
    return <ErrorView asScreen description={strings('ramps_order_details.not_found')} {...leadBack(goBack)} />;
  }
  const awaitsCrypto = order.provider === 'AGGREGATOR' && isSale(order.orderType) && order.state === 'CREATED';
  const canSend = awaitsCrypto && (payment.status === 'open' || payment.status === 'unclear');
  return (
    <OrderDetailsView
      order={readFiatOrder(order)}
      hasSent={payment.status === 'sent'}
      onBack={goBack}
      onExplorerPress={(url) => {
        const text = 'Etherscan Transaction';
        trackBlockExplorerLinkClicked(analytics.trackEvent, analytics.createEventBuilder, {
          location: 'ramp_order_details',
          text,
          url,
        });
        trackEvent('ONRAMP_EXTERNAL_LINK_CLICKED', {
          location: 'Order Details Screen',
          text,
          url_domain: extractHostname(url),
        });
      }}
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
      action={
        canSend ? (
          <Button size="lg" isFullWidth onPress={() => navigate(...createSendTransactionNavDetails({ orderId }))}>
            {strings('ramps_order_details.send_crypto', { symbol: order.cryptocurrency })}
          </Button>
        ) : null
      }
    />
  );
}

export const leadBack = (goBack: () => void) => ({
  ctaLabel: strings('ramps_order_details.back'),
  ctaOnPress: goBack,
});

function useReportOfView(order: FiatOrder | undefined): void {
  const getNetworkName = useAggregatorOrderNetworkName();
  const report = useEffectEvent(() => {
    if (!order) return;
    const { cryptocurrency, currency, network, orderType, state } = order;
    const data = (order.data ?? {}) as Parameters<typeof getNetworkName>[0] & {
      provider?: { name?: string };
      paymentMethod?: { id?: string };
    };
    const base = { status: state, payment_method_id: data.paymentMethod?.id, order_type: orderType };
    const networkName = getNetworkName(data);
    if (orderType === 'BUY') {
      trackEvent('ONRAMP_PURCHASE_DETAILS_VIEWED', {
        ...base,
        currency_destination: cryptocurrency,
        currency_destination_symbol: cryptocurrency,
        currency_destination_network: networkName,
        currency_source: currency,
        provider_onramp: data.provider?.name,
        chain_id_destination: network,
      });
    } else {
      trackEvent('OFFRAMP_PURCHASE_DETAILS_VIEWED', {
        ...base,
        currency_source: cryptocurrency,
        currency_source_symbol: cryptocurrency,
        currency_source_network: networkName,
        currency_destination: currency,
        provider_offramp: data.provider?.name,
        chain_id_source: network,
      });
    }
  });
  const isThere = order !== undefined;
  useEffect(() => {
    if (isThere) report();
  }, [isThere]);
}
