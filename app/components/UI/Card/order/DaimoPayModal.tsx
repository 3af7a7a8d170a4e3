import { Button, HeaderStandard, Spinner, Text, TextColor, useTailwind } from '@nembra/design-system';
import { tryParseJson } from '@nembra/primitives';
import { NoLongerDueError } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BuildConstants } from '~/constants/BuildConstants';
import { getCardSDK } from '~/core/Card';
import { handleDeeplink } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { useInterval } from '~/hooks/useInterval';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { buildSettings, environmentKind } from '~/platform/build-settings';
import { WebView, type WebViewMessage } from '~/platform/web-view';
import { awaitPayment } from '~/screens/Send';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { DaimoPayModalSelectors as ids } from '../testIds';
import { findOrderPayment } from './findOrderPayment';
import { finishOrder, isOverOrder, isPaidCardOrder, LOOK_EVERY_MS } from './useMetalOrder';

const { CARD } = RouteNames;
const ORIGIN = new URL(buildSettings.daimoPayUrl).origin;

/** Reports what the user copies, because the address may then be paid through Send. */
const COPY_REPORT_SCRIPT = `(function () {
  function report(text) {
    window.ReactNativeWebView.postMessage(JSON.stringify({ type: 'copied', text: String(text) }));
  }
  document.addEventListener('copy', function () { report(document.getSelection()); });
  var clipboard = navigator.clipboard;
  if (!clipboard) return;
  var write = clipboard.writeText;
  clipboard.writeText = function (text) {
    report(text);
    return write.call(clipboard, text);
  };
})(); true;`;

export const getDaimoEnvironment = (isDemo: boolean | undefined): 'demo' | 'production' =>
  isDemo ? 'demo' : 'production';

/**
 * The web page on which an order is paid. Its messages only trigger a request for the order's state; they prove
 * nothing.
 */
export function DaimoPayModal() {
  const tw = useTailwind();
  const { top } = useSafeAreaInsets();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const { orderId, paymentId, isUpgrade } = useParams<RouteParams[typeof CARD.MODALS.DAIMO_PAY]>();
  const [attempt, setAttempt] = useState(0);
  const [isLoading, setIsLoading] = useState(true);
  const [hasFailed, setHasFailed] = useState(false);
  const isDone = useRef(false);
  const stopAwaiting = useRef(() => {});
  useEffect(() => () => stopAwaiting.current(), []);

  const look = async () => {
    try {
      if (!isPaidCardOrder(await getCardSDK().getOrderStatus(orderId)) || isDone.current) return;
      isDone.current = true;
      // With `pop`, this also closes the payment page.
      navigate(CARD.HOME, { state: finishOrder(isUpgrade) }, { pop: true });
    } catch (error) {
      AppLogger.error(error, 'An order of the card could not be read');
    }
  };
  useInterval(() => void look(), { delay: LOOK_EVERY_MS });

  const hear = ({ data, origin }: WebViewMessage) => {
    if (origin !== ORIGIN) return;
    const message = tryParseJson(data) as { type?: unknown; text?: unknown } | undefined;
    if (message?.type === 'payment_completed') void look();
    // A payment link names the token before the receiver.
    const copied =
      message?.type === 'copied' &&
      String(message.text)
        .match(/0x[\da-f]{40}/gi)
        ?.at(-1);
    if (copied) noteReceiver(copied);
  };
  const shouldLoad = (url: string) => {
    // The page offers a payment with this wallet. The user then confirms the amount and the recipient.
    if (url.startsWith('ethereum:')) {
      const { CardController, TransactionController } = EngineHolder.context;
      // The page below says that the payment is on its way.
      if (findOrderPayment(CardController.openOrder, TransactionController.state.transactions)) {
        goBack();
        return false;
      }
      const [, receiver] = /[?&]address=(\w+)/.exec(url) ?? /^ethereum:(?:pay-)?(\w+)/.exec(url) ?? [];
      stopAwaiting.current();
      if (receiver) {
        noteReceiver(receiver);
        stopAwaiting.current = awaitPayment(receiver, (transactionId) => checkIsDue(orderId, transactionId));
      }
      handleDeeplink(url, BuildConstants.DEEPLINKS.ORIGIN_DEEPLINK);
    }
    return /^https?:/i.test(url);
  };
  const environment = getDaimoEnvironment(environmentKind === 'local');
  const url = `${buildSettings.daimoPayUrl}/?${new URLSearchParams({ payId: paymentId, environment })}`;

  return (
    <View style={[tw('flex-1 bg-default'), { paddingTop: top }]} testID={ids.CONTAINER}>
      <HeaderStandard
        title={strings('card.review_order.payment')}
        onClose={goBack}
        closeButtonProps={{ testID: ids.CLOSE_BUTTON }}
      />
      {hasFailed ? (
        <View style={tw('flex-1 items-center justify-center gap-4 px-6')}>
          <Text color={TextColor.TextAlternative} twClassName="text-center" testID={ids.ERROR_TEXT}>
            {strings('card.review_order.page_failed')}
          </Text>
          <Button
            variant="secondary"
            onPress={() => {
              setHasFailed(false);
              setIsLoading(true);
              setAttempt(attempt + 1);
            }}
            testID={ids.RETRY_BUTTON}
          >
            {strings('card.try_again')}
          </Button>
        </View>
      ) : (
        <View style={tw('flex-1')}>
          <WebView
            source={{ url, attempt }}
            injectedScript={COPY_REPORT_SCRIPT}
            onMessage={hear}
            shouldLoad={shouldLoad}
            onLoadEnd={() => setIsLoading(false)}
            onError={() => setHasFailed(true)}
            testID={ids.WEBVIEW}
          />
          {isLoading ? (
            <View style={tw('absolute inset-0 items-center justify-center')} pointerEvents="none">
              <Spinner testID={ids.LOADING_INDICATOR} />
            </View>
          ) : null}
        </View>
      )}
    </View>
  );
}

/** Notes where the order is paid, so that the wallet recognises its own payment, even if the app is closed now. */
export function noteReceiver(address: string): void {
  const { AccountsController, CardController } = EngineHolder.context;
  // The user may also copy their own address there, to which a batch of the account is sent.
  if (AccountsController.getAccountByAddress(address)) return;
  CardController.noteOrderReceiver(address);
  flushPersistence('CardController').catch((error) => AppLogger.error(error, 'An order of the card was not stored'));
}

async function checkIsDue(orderId: string, transactionId: string): Promise<void> {
  const { CardController, TransactionController } = EngineHolder.context;
  const others = TransactionController.state.transactions.filter(({ id }) => id !== transactionId);
  if (findOrderPayment(CardController.openOrder, others)) throw new NoLongerDueError('paid');
  const order = await getCardSDK().getOrderStatus(orderId);
  if (isPaidCardOrder(order)) throw new NoLongerDueError('paid');
  if (isOverOrder(order)) throw new NoLongerDueError('ended');
}
