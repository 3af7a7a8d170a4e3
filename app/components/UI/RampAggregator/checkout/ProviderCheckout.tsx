import { HeaderStandard, Spinner, useTailwind } from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { addFiatOrder, removeFiatCustomIdData } from '~/actions/fiatOrders';
import { ErrorView, keepAsking, useAppQuestion } from '~/components/UI/Ramp';
import { aggregatorOrderToFiatOrder, SDK } from '~/core/Ramps';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { WebView } from '~/platform/web-view';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { redactUrlForAnalytics } from '~/util/ramps';
import { getCallbackBaseUrl } from '../config';
import { leaveFlow } from '../quotes/leaveFlow';
import { useRampSDK } from '../sdk/RampSDKProvider';

type CheckoutParams = {
  url: string;
  provider: { id: string; name?: string };
  /** For which the quote was made. */
  walletAddress?: string;
  customOrderId?: string;
};

/** The page of a provider, until it leads back with an order. It has no way to speak to the wallet. */
export function ProviderCheckout() {
  const tw = useTailwind();
  const navigation = useNavigation();
  const dispatch = useThunkDispatch();
  const { url: pageUrl, provider, walletAddress, customOrderId } = useParams<CheckoutParams>();
  const { isBuy } = useRampSDK();
  const askToLeave = useAppQuestion();
  const isHandled = useRef(false);
  const [isReading, setReading] = useState(false);
  const [attempt, setAttempt] = useState(0);
  const [error, setError] = useState<string>();

  async function readOrder(callbackUrl: string): Promise<void> {
    if (!walletAddress) {
      AppLogger.error(new Error('No address available for selected asset'));
      throw new Error(strings('fiat_on_ramp_aggregator.webview_error_no_address_provided'));
    }
    const orders = await SDK.orders();
    const order = await keepAsking(() =>
      isBuy
        ? orders.getOrderFromCallback(provider.id, callbackUrl, walletAddress)
        : orders.getSellOrderFromCallback(provider.id, callbackUrl, walletAddress),
    );
    if (!order) {
      const address = redactUrlForAnalytics(callbackUrl);
      AppLogger.error(new Error(`Order could not be retrieved. Callback was ${address}`));
      throw new Error(strings('ramps_order_details.error_message'));
    }
    dispatch(addFiatOrder({ ...aggregatorOrderToFiatOrder(order), account: walletAddress }));
    if (customOrderId) dispatch(removeFiatCustomIdData({ id: customOrderId }));
    leaveFlow(navigation, StackActions.replace(RouteNames.RAMP.ORDER_DETAILS, { orderId: order.id }));
  }

  async function takeCallback(url: string): Promise<void> {
    if (isHandled.current) return;
    isHandled.current = true;
    if (!new URL(url).search) {
      // The provider has let the user go without an order.
      leaveFlow(navigation, StackActions.pop());
      return;
    }
    setReading(true);
    try {
      await readOrder(url);
    } catch (failure) {
      setError(failure instanceof Error ? failure.message : String(failure));
    }
  }

  const handleNavigationStateChange = ({ url }: { url: string }) => {
    if (isCallback(url)) void takeCallback(url);
  };
  const retry = () => {
    setError(undefined);
    setAttempt(attempt + 1);
  };

  return (
    <View style={tw('flex-1 bg-default')}>
      <HeaderStandard includesTopInset title={provider.name} onBack={navigation.goBack} />
      {error ? (
        <View style={tw('px-6')}>
          <ErrorView description={error} ctaOnPress={isHandled.current ? undefined : retry} />
        </View>
      ) : isReading ? (
        <View style={tw('flex-1 items-center justify-center')}>
          <Spinner />
        </View>
      ) : (
        <WebView
          source={{ url: pageUrl, attempt }}
          shouldLoad={(url) => {
            handleNavigationStateChange({ url });
            if (isCallback(url)) return false;
            if (/^https?:/i.test(url)) return true;
            askToLeave(url);
            return false;
          }}
          onNavigate={handleNavigationStateChange}
          onHttpError={({ url, statusCode }) => {
            const isPage = url === pageUrl && !isHandled.current;
            if (isPage) setError(strings('fiat_on_ramp_aggregator.webview_received_error', { code: statusCode }));
          }}
          onError={() => {
            if (!isHandled.current) setError(strings('fiat_on_ramp_aggregator.checkout.failed'));
          }}
        />
      )}
    </View>
  );
}

/** Tells the provider's return from an address that only begins alike. */
function isCallback(url: string): boolean {
  const base = getCallbackBaseUrl();
  return url.startsWith(base) && /^($|[/?#])/.test(url.slice(base.length));
}
