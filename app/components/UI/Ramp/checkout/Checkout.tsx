import { HeaderStandard, Spinner, useTailwind, useTheme } from '@nembra/design-system';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { protectWalletModalVisible } from '~/actions/user';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { EngineHolder } from '~/core/Engine/holder';
import { showV2OrderToast } from '~/core/Ramps';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { WebView } from '~/platform/web-view';
import { createNavigationDetails, useParams } from '~/util/navigation/navUtils';
import { isRampCallback } from '~/util/ramps';
import { useRampNavigation } from '../flowNavigation';
import { createHeadlessCheckoutFailure } from '../headless/checkout';
import { useHeadlessSessionDismissal } from '../headless/navigation';
import { isPaidOrder, readCheckoutOrder } from '../headless/readCheckoutOrder';
import { closeSession, getSession } from '../headless/sessions';
import { findPaidOrders } from '../native/findPaidOrders';
import { NATIVE_PROVIDER } from '../native/placeNativeOrder';
import { reportRampsError } from '../reportRampsError';
import { getProviderWebviewColors } from './getProviderWebviewColors';
import { judgePageError } from './judgePageError';
import { settleHeadlessReturn } from './settleHeadlessReturn';
import type { CheckoutParams } from './types';
import { useAppQuestion } from './useAppQuestion';
import { useCheckoutVisit } from './useCheckoutVisit';

export const createCheckoutNavDetails = createNavigationDetails(RouteNames.RAMP.CHECKOUT);

/** Shows a provider's page until it returns with an order. The page has no access to the wallet. */
export function Checkout() {
  const tw = useTailwind();
  const isDark = useTheme().themeAppearance === 'dark';
  const params = useParams<CheckoutParams>();
  const { url: pageUrl, orderId, providerCode, providerName, walletAddress, userAgent, headlessSessionId } = params;
  const navigation = useRampNavigation();
  const dispatch = useThunkDispatch();
  const { visit, noteUrl, takeHttpError } = useCheckoutVisit(params);
  const [attempt, setAttempt] = useState(0);
  const [error, setError] = useState<string>();
  const [isSettling, setIsSettling] = useState(false);
  const askToLeave = useAppQuestion();
  useHeadlessSessionDismissal(headlessSessionId);

  // Store the order now, because the user may pay and never return to this screen.
  const keepInMind = useEffectEvent(() => {
    if (!orderId) return;
    const { RampsController } = EngineHolder.context;
    RampsController.addPrecreatedOrder({ orderId, providerCode, walletAddress, chainId: params.network });
  });
  const lookAfter = useEffectEvent(async () => {
    if (visit.isCallbackReached) return;
    // The user may have paid and then gone back. The native provider's list of orders is up to date at once.
    if (providerCode === NATIVE_PROVIDER.providerCode) void findPaidOrders(walletAddress);
    // A feature that started the purchase tracks its order itself.
    if (headlessSessionId) return;
    const order = await readCheckoutOrder({ orderId: orderId ?? undefined, providerCode, walletAddress });
    if (!order || !isPaidOrder(order)) return;
    const { providerOrderId, cryptoAmount, status } = order;
    const cryptocurrency = order.cryptoCurrency?.symbol ?? params.cryptocurrency ?? '';
    showV2OrderToast({ orderId: providerOrderId, cryptocurrency, cryptoAmount, status });
  });
  useEffect(() => {
    keepInMind();
    return () => void lookAfter();
  }, []);

  const dismissActiveHeadlessFlow = navigation.dismissFlow;
  const failHeadlessCheckout = useRef(
    createHeadlessCheckoutFailure(() => ({ ...params, sessionId: headlessSessionId, dismissActiveHeadlessFlow })),
  ).current;

  const fail = (failure: unknown, text: string) => {
    if (!failHeadlessCheckout(failure)) setError(text);
  };

  async function takeCallback(callbackUrl: string): Promise<void> {
    if (visit.isCallbackReached) return;
    visit.isCallbackReached = true;
    const session = getSession(headlessSessionId);
    if (!new URL(callbackUrl).search) {
      // The provider has returned the user without an order.
      if (headlessSessionId) closeSession(headlessSessionId, { reason: 'user_dismissed' });
      if (headlessSessionId) dismissActiveHeadlessFlow();
      else navigation.goBack();
      return;
    }
    if (!headlessSessionId || !session) {
      dispatch(protectWalletModalVisible());
      navigation.showOrder({ callbackUrl, providerCode, walletAddress, showCloseButton: true });
      return;
    }
    setIsSettling(true);
    try {
      await settleHeadlessReturn(params, callbackUrl, dismissActiveHeadlessFlow);
    } catch (failure) {
      const context = { message: 'Checkout: the order could not be read' };
      const text = reportRampsError(failure, context, strings('deposit.buildQuote.unexpectedError'));
      fail(new Error(text), text);
    }
  }

  function shouldLoad(url: string): boolean {
    if (isRampCallback(url)) {
      void takeCallback(url);
      return false;
    }
    if (/^https?:/i.test(url)) return true;
    askToLeave(url);
    return false;
  }

  if (error) {
    const retry = () => {
      setError(undefined);
      setAttempt(attempt + 1);
    };
    return (
      <NoticeScreen
        severity="danger"
        barTitle={providerName}
        title={strings('fiat_on_ramp_aggregator.error')}
        description={error}
        onBack={navigation.goBack}
      >
        {visit.isCallbackReached ? null : (
          <NoticeAction label={strings('fiat_on_ramp_aggregator.checkout.try_again')} onPress={retry} />
        )}
      </NoticeScreen>
    );
  }
  return (
    <View style={tw('flex-1 bg-default')}>
      <HeaderStandard includesTopInset title={providerName} onBack={navigation.goBack} />
      {isSettling ? (
        <View style={tw('flex-1 items-center justify-center')}>
          <Spinner />
        </View>
      ) : (
        <WebView
          source={{ url: pageUrl, attempt }}
          userAgent={userAgent}
          backgroundColor={getProviderWebviewColors(providerName, isDark)}
          shouldLoad={shouldLoad}
          onNavigate={({ url }) => {
            noteUrl(url);
            // A form submission may reach this address without `shouldLoad` being called.
            if (isRampCallback(url)) void takeCallback(url);
          }}
          onHttpError={(failure) => {
            const text = takeHttpError(failure);
            if (judgePageError(failure.url, pageUrl) === 'returned') void takeCallback(failure.url);
            else if (text) fail(new Error(text), text);
          }}
          onError={() => {
            if (!visit.isCallbackReached) setError(strings('fiat_on_ramp_aggregator.checkout.failed'));
          }}
        />
      )}
    </View>
  );
}
