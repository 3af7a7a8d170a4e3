import { getTransactionGroupKey } from '@nembra/activity-formatting';
import { isFinalStatus, type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import type { showSimpleNotification, showTransactionNotification } from '~/actions/notification';
import type { NotificationStatus } from '~/constants/notifications';
import { EngineHolder } from '~/core/Engine/holder';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RouteName } from '~/navigation/routes';
import { getCancelNews, getNotificationStatus, isNonceOfPayment } from './getNotificationStatus';
import { shouldSkipNotification } from './shouldSkipNotification';

type MainScreen = {
  navigation: Pick<NavigationReference, 'navigate'>;
  showTransactionNotification(notification: Parameters<typeof showTransactionNotification>[0]): void;
  showSimpleNotification(notification: Parameters<typeof showSimpleNotification>[0]): void;
  hideCurrentNotification(): void;
  removeNotificationById(id: string): void;
};

type SimpleMessage = { status: NotificationStatus; duration?: number; title: string; description?: string };

const BAD_NEWS_DURATION_MS = 8000;

/** Shows toasts about the user's transactions, on every screen. Does nothing until `init`. */
class InAppNotificationManager {
  #main: MainScreen | undefined;
  #messageCount = 0;
  readonly #watchedIds = new Set<string>();

  init(main: MainScreen): void {
    this.#main = main;
  }

  /** Reports each further status of a transaction until the final one. */
  watchSubmittedTransaction({ id }: TransactionMeta): void {
    this.#watchedIds.add(id);
  }

  onTransactionStatusUpdated(transaction: TransactionMeta): void {
    const { id, chainId, status } = transaction;
    if (!this.#watchedIds.has(id)) return;
    // A failed transaction stays watched: it can still turn out to be confirmed, and the user must not pay again.
    if (isFinalStatus(status) && status !== TransactionStatus.failed) this.#watchedIds.delete(id);

    const { transactions } = EngineHolder.context.TransactionController.state;
    const key = getTransactionGroupKey(transaction);
    const sameNonce = transactions.filter((other) => getTransactionGroupKey(other) === key);
    const news = getNotificationStatus(transaction, sameNonce);
    if (!news || shouldSkipNotification(transaction, transactions)) {
      this.#main?.removeNotificationById(id);
      return;
    }
    // The toasts about the transactions that this one replaces are outdated.
    for (const other of sameNonce) if (other.id !== id) this.#main?.removeNotificationById(other.id);
    const isUnacknowledged = !isFinalStatus(status) && transaction.isUnacknowledged;
    const cancel = getCancelNews(sameNonce);
    this.#main?.showTransactionNotification({
      status: news,
      transaction: {
        id,
        chainId,
        isPayment: isNonceOfPayment(sameNonce),
        cancel,
        isUnacknowledged,
      },
      autodismiss: news === 'error' || isUnacknowledged || cancel === 'too-late' ? BAD_NEWS_DURATION_MS : undefined,
    });
  }

  showSimpleNotification({ duration, ...message }: SimpleMessage): void {
    this.#messageCount += 1;
    this.#main?.showSimpleNotification({ ...message, id: `message-${this.#messageCount}`, autodismiss: duration });
  }

  onMessageReceived(message: SimpleMessage): void {
    this.showSimpleNotification(message);
  }

  /** Opens a screen and closes the toast that was pressed. */
  goTo(route: RouteName): void {
    this.#main?.hideCurrentNotification();
    this.#main?.navigation.navigate(route);
  }
}

export const NotificationManager = new InAppNotificationManager();
