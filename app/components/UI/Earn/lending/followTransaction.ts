/*
 * Narrows the controller's transaction events to a single id and passes them on as short news. All
 * handlers share that id, and onDropped moves it to the replacement after a speed-up. 'submitted'
 * leaves the listeners on, while the other news go through end and are the last. The current
 * status is not read at the start, so a change made before the call goes unreported.
 */
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

export type TransactionNews = 'submitted' | 'dropped' | 'failed' | 'rejected' | 'confirmed';

type WithTransaction = { transactionMeta: TransactionMeta };

/**
 * Reports the status changes of a transaction until it ends, and follows its replacement when the user speeds it up.
 * Returns a function that stops it earlier.
 */
export function followTransaction(
  transactionId: string,
  onNews: (news: TransactionNews, transaction: TransactionMeta) => void,
): () => void {
  const { controllerMessenger, context } = EngineHolder;
  let id = transactionId;

  const end = (news: TransactionNews, transaction: TransactionMeta) => {
    // Unsubscribes before the callback, so nothing more is reported even if the callback sets off
    // further events.
    stop();
    onNews(news, transaction);
  };
  const onSubmitted = ({ transactionMeta }: WithTransaction) => {
    if (transactionMeta.id === id) onNews('submitted', transactionMeta);
  };
  const onFailed = ({ transactionMeta }: WithTransaction) => {
    if (transactionMeta.id === id) end('failed', transactionMeta);
  };
  const onRejected = ({ transactionMeta }: WithTransaction) => {
    if (transactionMeta.id === id) end('rejected', transactionMeta);
  };
  const onConfirmed = (transaction: TransactionMeta) => {
    if (transaction.id === id) end('confirmed', transaction);
  };
  const onDropped = ({ transactionMeta }: WithTransaction) => {
    if (transactionMeta.id !== id) return;
    const { transactions } = context.TransactionController.state;
    const replacement = transactions.find((other) => other.id === transactionMeta.replacedById);
    // A replacement counts as the same step if it is no cancellation and carries the same call
    // data; anything else ends the step as 'dropped'.
    const isSame =
      replacement?.type !== TransactionType.cancel && replacement?.txParams.data === transactionMeta.txParams.data;
    if (!replacement || !isSame) return end('dropped', transactionMeta);
    // Later events are matched against the new id, and onNews then receives the replacement, whose
    // id differs from the one the caller passed in.
    id = replacement.id;
    // The replacement may have ended before this listener knew its id.
    if (replacement.status === TransactionStatus.confirmed) end('confirmed', replacement);
    if (replacement.status === TransactionStatus.failed) end('failed', replacement);
  };

  // Unsubscribing needs the very same function objects that were subscribed below, so a new event
  // must be added in both lists.
  function stop(): void {
    controllerMessenger.unsubscribe('TransactionController:transactionSubmitted', onSubmitted);
    controllerMessenger.unsubscribe('TransactionController:transactionDropped', onDropped);
    controllerMessenger.unsubscribe('TransactionController:transactionFailed', onFailed);
    controllerMessenger.unsubscribe('TransactionController:transactionRejected', onRejected);
    controllerMessenger.unsubscribe('TransactionController:transactionConfirmed', onConfirmed);
  }
  controllerMessenger.subscribe('TransactionController:transactionSubmitted', onSubmitted);
  controllerMessenger.subscribe('TransactionController:transactionDropped', onDropped);
  controllerMessenger.subscribe('TransactionController:transactionFailed', onFailed);
  controllerMessenger.subscribe('TransactionController:transactionRejected', onRejected);
  controllerMessenger.subscribe('TransactionController:transactionConfirmed', onConfirmed);
  return stop;
}
