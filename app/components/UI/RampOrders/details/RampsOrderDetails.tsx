import { Button, Screen, Spinner, useTailwind } from '@nembra/design-system';
import { isTerminalOrderStatus, type RampsOrder, RampsOrderStatus, type RampsProvider } from '@nembra/ramps-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { RefreshControl, View } from 'react-native';
import { useSelector } from 'react-redux';
import {
  awaitsTransfer,
  createBankDetailsNavDetails,
  ErrorView,
  getProviderSupportUrl,
  goToBuy,
  useRampsOrders,
} from '~/components/UI/Ramp';
import { EngineHolder } from '~/core/Engine/holder';
import { emitTerminalOrderAnalyticsFromCallback } from '~/core/Ramps';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { getOrderById } from '~/selectors/fiatOrders';
import { selectProviders } from '~/selectors/rampsController';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { readFiatOrder, readRampsOrder } from '../orderFacts';
import { OrderDetailsView } from './OrderDetailsView';
import { leadBack } from './RampOrderDetailsScreen';
import { type CallbackParams, useCallbackOrder } from './useCallbackOrder';

/** An order stored by the ramps controller, or the one with which a provider has just returned the user. */
export function RampsOrderDetails() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const params = useParams<CallbackParams & { orderId?: string; showCloseButton?: boolean }>();
  const { orderId, callbackUrl, showCloseButton } = params;
  const { orders } = useRampsOrders();
  const { data: providers } = useSelector(selectProviders);
  const { error, retry } = useCallbackOrder(params);
  const order = orders.find(({ providerOrderId }) => providerOrderId === orderId);
  const older = useSelector((state: RootState) => getOrderById(state, orderId ?? ''));
  const { isRefreshing, refresh } = useRefresh(useCallback(async () => order && readAgain(order), [order]));
  const wayOut = showCloseButton ? { onClose: goBack } : { onBack: goBack };

  if (order) {
    const facts = readRampsOrder(order);
    const hasFailed = isTerminalOrderStatus(order.status) && order.status !== RampsOrderStatus.Completed;
    const { assetId, currency, fiatAmount } = facts;
    const buyAgain = () => void goToBuy({ assetId, currency, amount: fiatAmount?.toNumber() });
    return (
      <OrderDetailsView
        order={{ ...facts, supportUrl: facts.supportUrl ?? findSupportUrl(order, providers) }}
        {...wayOut}
        action={
          awaitsTransfer(order) ? (
            <Button
              size="lg"
              isFullWidth
              onPress={() => navigate(...createBankDetailsNavDetails(order.providerOrderId))}
            >
              {strings('ramps_order_details.bank_details')}
            </Button>
          ) : hasFailed && !facts.isSale ? (
            <Button size="lg" isFullWidth onPress={buyAgain}>
              {strings('fiat_on_ramp_aggregator.checkout.try_again')}
            </Button>
          ) : null
        }
        refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
      />
    );
  }
  if (!callbackUrl) {
    // An order that ended before the ramps controller stored them.
    if (older) return <OrderDetailsView order={readFiatOrder(older)} {...wayOut} />;
    return <ErrorView asScreen description={strings('ramps_order_details.not_found')} {...leadBack(goBack)} />;
  }
  // Offline, the lookup takes half a minute. The user can leave, because the order is also found without this screen.
  return (
    <Screen title={strings('ramps_order_details.title.buy.under_way')} isScrollable={false} {...wayOut}>
      {error ? (
        <ErrorView description={error} ctaOnPress={retry} />
      ) : (
        <View style={tw('flex-1 items-center justify-center')}>
          <Spinner />
        </View>
      )}
    </Screen>
  );
}

/** An order may lack its provider's links, so they are taken from the list of providers. */
function findSupportUrl({ provider }: RampsOrder, providers: readonly RampsProvider[]): string | undefined {
  const codeOf = (id = '') => id.slice(id.lastIndexOf('/') + 1).toLowerCase();
  return getProviderSupportUrl(providers.find(({ id }) => codeOf(id) === codeOf(provider?.id)));
}

async function readAgain({ provider, providerOrderId, status, walletAddress }: RampsOrder): Promise<void> {
  if (!provider || isTerminalOrderStatus(status)) return;
  const { RampsController } = EngineHolder.context;
  // After this direct request, the polling no longer reports the order's end, so track it here.
  emitTerminalOrderAnalyticsFromCallback(await RampsController.getOrder(provider.id, providerOrderId, walletAddress));
}
