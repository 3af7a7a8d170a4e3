import { UncertainTradeError } from '@nembra/bridge-status-controller';
import { type ToastOptions, type ToastRef, ToastVariants, toastRef } from '~/component-library/components/Toast';
import { navigateToTransactionDetails } from '~/components/UI/Activity';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { PostTradeStatus, selectTradeStatus } from '~/selectors/tradeStatus';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { describeObstacle } from '~/util/describeObstacle';
import { NotificationMoment } from '~/util/haptics';
import { QuickBuyEventProperties as Properties, QuickBuyEventValues as Values } from './analytics';
import { getTrackedQuickBuyTrade, markQuickBuyTradeSettled, type QuickBuyTradeRecord } from './tradeRegistry';

/** Shows a trade's result once. Call it at every change of state; it does nothing until the trade has ended. */
export function resolveQuickBuyTerminalToast(id: string, toasts: ToastRef): void {
  const trade = getTrackedQuickBuyTrade(id);
  if (!trade) return;
  // The store is updated a little after the controllers, and this function may not be called again.
  EngineService.flushState();
  const reference = { transactionMetaId: id, transactionHash: trade.hash };
  const status = trade.readStatus?.() ?? selectTradeStatus(ReduxService.store.getState(), reference);
  if (status === PostTradeStatus.InProgress) return;
  // Must come first, or an update triggered by the toast would show it again.
  markQuickBuyTradeSettled(id);
  const hasSucceeded = status === PostTradeStatus.Success;
  if (hasSucceeded) {
    toasts.showToast({
      variant: ToastVariants.Icon,
      iconName: 'Check',
      iconColor: 'success-default',
      hapticsType: NotificationMoment.Success,
      labelOptions: [{ label: strings(`quick_buy.${trade.mode}_done`, { symbol: trade.symbol }) }],
      linkButtonOptions: linkTo(id),
    });
  } else showQuickBuyFailure(trade, toasts, { id });
  if (!trade.properties) return;
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.QUICK_BUY_COMPLETED)
      .addProperties({
        ...trade.properties,
        [Properties.STATUS]: hasSucceeded ? Values.STATUS.SUCCESS : Values.STATUS.FAILED,
        [Properties.EXECUTION_TIME_MS]: Date.now() - trade.startTime,
      })
      .build(),
  );
}

/** Takes the transaction's id if one was sent, or the error if none was. */
export function showQuickBuyFailure(
  { mode, symbol, failedTitle }: QuickBuyTradeRecord,
  toasts: ToastRef,
  { id, error }: { id?: string; error?: unknown },
): void {
  const isUncertain = error instanceof UncertainTradeError;
  const title = failedTitle ?? strings(`quick_buy.${mode}_failed`, { symbol });
  const reason = describeObstacle(error) ?? strings(id ? 'quick_buy.failed_on_chain' : 'quick_buy.failed_before');
  toasts.showToast({
    variant: ToastVariants.Icon,
    iconName: 'CircleX',
    iconColor: 'error-default',
    hapticsType: NotificationMoment.Error,
    labelOptions: [
      { label: isUncertain ? strings('send.uncertain_title') : title },
      { label: '\n' },
      { label: isUncertain ? strings('send.uncertain_description') : reason },
    ],
    linkButtonOptions: id ? linkTo(id) : undefined,
  });
}

const linkTo = (transactionId: string): ToastOptions['linkButtonOptions'] => ({
  label: strings('quick_buy.view'),
  onPress() {
    // A toast stays for a moment after a lock, and opening the details would close the lock screen.
    if (!EngineHolder.isUnlocked || !NavigationHolder.navigation) return;
    toastRef.current?.closeToast();
    navigateToTransactionDetails(NavigationHolder.navigation, { transactionId });
  },
});
