import { Button, Spinner, useTailwind } from '@nembra/design-system';
import { isTerminalOrderStatus, type RampsOrder } from '@nembra/ramps-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { RefreshControl, View } from 'react-native';
import { awaitsTransfer, createBankDetailsNavDetails, ErrorView, useRampsOrders } from '~/components/UI/Ramp';
import { EngineHolder } from '~/core/Engine/holder';
import { emitTerminalOrderAnalyticsFromCallback } from '~/core/Ramps';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useParams } from '~/util/navigation/navUtils';
import { readRampsOrder } from '../orderFacts';
import { OrderDetailsView } from './OrderDetailsView';
import { leadBack } from './RampOrderDetailsScreen';
import { type CallbackParams, useCallbackOrder } from './useCallbackOrder';

/** An order of the unified purchase: a known one, or that behind a provider's return. */
export function RampsOrderDetails() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const params = useParams<CallbackParams & { orderId?: string; showCloseButton?: boolean }>();
  const { orderId, callbackUrl, showCloseButton } = params;
  const { orders } = useRampsOrders();
  const { error, retry } = useCallbackOrder(params);
  const order = orders.find(({ providerOrderId }) => providerOrderId === orderId);
  const { isRefreshing, refresh } = useRefresh(useCallback(async () => order && readAgain(order), [order]));
  const wayOut = showCloseButton ? { onClose: goBack } : { onBack: goBack };

  if (order) {
    return (
      <OrderDetailsView
        order={readRampsOrder(order)}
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
          ) : null
        }
        refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
      />
    );
  }
  if (error) return <ErrorView asScreen description={error} ctaOnPress={retry} />;
  if (callbackUrl) {
    return (
      <View style={tw('flex-1 items-center justify-center bg-default')}>
        <Spinner />
      </View>
    );
  }
  return <ErrorView asScreen description={strings('ramps_order_details.not_found')} {...leadBack(goBack)} />;
}

async function readAgain({ provider, providerOrderId, status, walletAddress }: RampsOrder): Promise<void> {
  if (!provider || isTerminalOrderStatus(status)) return;
  const { RampsController } = EngineHolder.context;
  // Whoever asks directly keeps the polling from telling of the end.
  emitTerminalOrderAnalyticsFromCallback(await RampsController.getOrder(provider.id, providerOrderId, walletAddress));
}
