import { HeaderStandard, Spinner, useTailwind, useTheme } from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { ErrorView, getProviderWebviewColors, reportRampsError, useAppQuestion } from '~/components/UI/Ramp';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { WebView } from '~/platform/web-view';
import { useParams } from '~/util/navigation/navUtils';
import { isProviderReturn } from '~/util/ramps';
import { getCallbackBaseUrl } from '../config';
import { leaveFlow } from '../quotes/leaveFlow';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { takeReturnedOrder } from './takeReturnedOrder';

type CheckoutParams = {
  url: string;
  provider: { id: string; name?: string };
  /** The address for which the quote was made. */
  walletAddress?: string;
  customOrderId?: string;
};

/** Shows a provider's page until it returns with an order. The page has no access to the wallet. */
export function ProviderCheckout() {
  const tw = useTailwind();
  const isDark = useTheme().themeAppearance === 'dark';
  const navigation = useNavigation();
  const { url: pageUrl, provider, walletAddress, customOrderId } = useParams<CheckoutParams>();
  const { isBuy } = useRampSDK();
  const askToLeave = useAppQuestion();
  const isHandled = useRef(false);
  const [callbackUrl, setCallbackUrl] = useState<string>();
  const [attempt, setAttempt] = useState(0);
  const [error, setError] = useState<string>();

  async function readOrder(callbackUrl: string): Promise<void> {
    setCallbackUrl(callbackUrl);
    setError(undefined);
    try {
      const orderId = await takeReturnedOrder({
        callbackUrl,
        providerId: provider.id,
        isBuy,
        walletAddress,
        customOrderId,
      });
      leaveFlow(navigation, StackActions.replace(RouteNames.RAMP.ORDER_DETAILS, { orderId }));
    } catch (failure) {
      const context = { message: 'The order of a checkout could not be read' };
      setError(reportRampsError(failure, context, strings('ramps_order_details.error_message')));
    }
  }

  async function takeCallback(url: string): Promise<void> {
    if (isHandled.current) return;
    isHandled.current = true;
    // The provider may have returned the user without an order.
    if (new URL(url).search) await readOrder(url);
    else leaveFlow(navigation, StackActions.pop());
  }

  const handleNavigationStateChange = ({ url }: { url: string }) => {
    if (isProviderReturn(getCallbackBaseUrl(), url)) void takeCallback(url);
  };
  const retry = () => {
    // A user who has confirmed a sale must not repeat it because of a network error.
    if (callbackUrl) {
      void readOrder(callbackUrl);
      return;
    }
    setError(undefined);
    setAttempt(attempt + 1);
  };

  return (
    <View style={tw('flex-1 bg-default')}>
      <HeaderStandard includesTopInset title={provider.name} onBack={navigation.goBack} />
      {error ? (
        <View style={tw('px-6')}>
          <ErrorView description={error} ctaOnPress={retry} />
        </View>
      ) : callbackUrl ? (
        <View style={tw('flex-1 items-center justify-center')}>
          <Spinner />
        </View>
      ) : (
        <WebView
          source={{ url: pageUrl, attempt }}
          backgroundColor={getProviderWebviewColors(provider.name, isDark)}
          shouldLoad={(url) => {
            handleNavigationStateChange({ url });
            if (isProviderReturn(getCallbackBaseUrl(), url)) return false;
            if (/^https?:/i.test(url)) return true;
            askToLeave(url);
            return false;
          }}
          onNavigate={handleNavigationStateChange}
          onHttpError={({ url, statusCode }) => {
            // The phone reports the status before the page's new address.
            handleNavigationStateChange({ url });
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
