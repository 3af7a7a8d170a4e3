import { toast } from '@nembra/design-system';
import { type ApprovalRequest, ApprovalType, isUserRejection } from '@nembra/primitives';
import {
  BatchStoppedError,
  hasTransactionType,
  type LapseReason,
  NoLongerDueError,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';
import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { QXM_CARD, RAMPS_SEND } from '~/constants/origins';
import { EngineHolder } from '~/core/Engine/holder';
import { registerNotificationSkipPredicate } from '~/core/NotificationManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectTransactionMetadataById } from '~/selectors/transactionController';
import { showAlert } from '~/util/alert';
import { describeBatchStop } from '~/util/describeBatchStop';
import { isDappOrigin } from '~/util/origins';
import { openTable } from '~/util/tables';
import { isVornReturnToSourceTransaction } from '~/util/vorn';
import { findView } from './info/findView';
import { describeOrigin } from './names/describeOrigin';
import { useCurrentApprovalRequest } from './request/useCurrentApprovalRequest';
import { useIsViewPaidByProvider } from './request/useIsPaidByProvider';
import { useTransactionMetadataRequest } from './request/useTransactionMetadataRequest';
import { selectApprovalScreen } from './routing/selectApprovalScreen';
import { isSignatureRequest } from './routing/shouldNavigateConfirmationModal';
import type { ConfirmationParams } from './types';

const submissions = openTable('confirm', 'submissions');

type PaidFor = 'kusd' | 'other';

export type Failure = {
  request: ApprovalRequest;
  error: unknown;
  /** Another service was to send the payment, so neither the network nor a fee of the user's is to blame. */
  isPaidByProvider: boolean;
};

// Two screens can show one request, one above the other. The lower one must not treat the answer as a cancellation.
let answeredId: string | undefined;

/** For a request that ends without its buttons, for a reason that the user knows. */
export function noteAnsweredRequest(id: string): void {
  answeredId = id;
}

/** Tracks the requests that a confirmation screen shows in turn, and answers them. */
export function useConfirmActions(params: ConfirmationParams['params']) {
  const { approvalRequest, onConfirm, onReject } = useCurrentApprovalRequest();
  const request = useSelector(selectApprovalScreen) === 'confirmation' ? approvalRequest : undefined;
  // These payments are one step of a flow on the screen below, which shows their progress.
  const transaction = useTransactionMetadataRequest();
  const view = findView(transaction);
  const isPaidByProvider = useIsViewPaidByProvider(view);
  const returnsToSource =
    params?.returnsToSource ||
    transaction?.origin === RAMPS_SEND ||
    transaction?.origin === QXM_CARD ||
    isVornReturnToSourceTransaction(transaction) ||
    view?.returnsToSource;
  const leads = submissions.lines().map(([, getLead]) => getLead());
  const confirmed = useRef<ApprovalRequest>(undefined);
  const [isAnswering, setIsAnswering] = useState(false);
  const [failure, setFailure] = useState<Failure>();
  const [paidFor, setPaidFor] = useState<PaidFor>();
  const [shown, setShown] = useState<{ request?: ApprovalRequest; firstId?: string; cancelled?: ApprovalRequest }>({});

  const lapse = useLapse();

  if (shown.request?.id !== request?.id) {
    const cancelled = shown.request?.id === answeredId ? undefined : shown.request;
    setShown({ request, firstId: shown.firstId ?? request?.id, cancelled });
  }
  const cancellation = shown.cancelled && describeCancellation(shown.cancelled, lapse);
  const isOver = !request && shown.firstId !== undefined && !isAnswering && !failure;

  useEffect(() => {
    if (isOver && cancellation) toast({ title: cancellation });
  }, [isOver, cancellation]);

  async function confirm(): Promise<boolean> {
    // A second tap would fail, and report as "not sent" a payment that is being sent.
    if (!request || request === confirmed.current) return false;
    confirmed.current = request;
    answeredId = request.id;
    setIsAnswering(true);
    // This screen shows the failure itself.
    const allowToasts = registerNotificationSkipPredicate(({ id, status }) => id === request.id && status === 'failed');
    try {
      const submit = leads.reduce<() => Promise<void>>((next, lead) => () => lead(next), onConfirm);
      const result = submit();
      if (request.type === ApprovalType.TransactionBatch) {
        result.catch((error) => tellOfFailedBatch(request.id, error));
      } else await untilUnderWay(request.id, result);
      const isConversion = hasTransactionType(transaction, [TransactionType.kusdConversion]);
      if (isOwnPayment(request) && !returnsToSource) setPaidFor(isConversion ? 'kusd' : 'other');
      return true;
    } catch (error) {
      if (!isUserRejection(error)) setFailure({ request, error, isPaidByProvider });
      return false;
    } finally {
      allowToasts();
      setIsAnswering(false);
    }
  }

  function reject(): void {
    if (!request || isAnswering) return;
    answeredId = request.id;
    onReject();
  }

  return {
    request,
    isFirst: request?.id === shown.firstId,
    /** Why the previous request disappeared, if the user did not answer it. */
    cancellation,
    isAnswering,
    failure,
    /** True when nothing is left to show. */
    isOver,
    /** The type of the confirmed payment, if another screen follows it. */
    paidFor,
    confirm,
    reject,
    noteAnswer: () => request && noteAnsweredRequest(request.id),
    dismissFailure: () => setFailure(undefined),
  };
}

/**
 * Resolves once the payment is handed over: another service may take minutes for the rest, which the activity list and
 * a toast report.
 */
export async function untilUnderWay(id: string, result: Promise<unknown>): Promise<void> {
  const isUnderWay = () => {
    const relay = selectTransactionMetadataById(ReduxService.store.getState(), id)?.relay;
    return relay?.by === 'pay' && relay.isHandedOver;
  };
  let stopWatching = () => {};
  const underWay = new Promise<void>((resolve) => {
    stopWatching = ReduxService.store.subscribe(() => {
      if (isUnderWay()) resolve();
    });
  });
  try {
    await Promise.race([result, underWay]);
  } finally {
    stopWatching();
  }
}

/** Reports a batch of which nothing was sent. One that has stopped half way is reported wherever the user is. */
function tellOfFailedBatch(id: string, error: unknown): void {
  const { transactionBatches } = EngineHolder.context.TransactionController.state;
  if (isUserRejection(error) || transactionBatches.some((batch) => batch.id === id)) return;
  showAlert({ title: strings('confirm.failure.transaction.title'), message: describeFailedBatch(error) });
}

function describeFailedBatch(error: unknown): string {
  if (error instanceof NoLongerDueError) return strings(`confirm.lapsed.${error.code}`);
  if (error instanceof BatchStoppedError) return describeBatchStop(error.reason);
  return strings('confirm.failure.transaction.description');
}

export const isOwnPayment = ({ origin, type }: ApprovalRequest) => !isDappOrigin(origin) && !isSignatureRequest(type);

type Lapse = { id: string; reason: LapseReason };

/** The newest payment that was withdrawn while its request was open, because its reason no longer held. */
function useLapse(): Lapse | undefined {
  const [lapse, setLapse] = useState<Lapse>();
  useEffect(() => {
    const { controllerMessenger } = EngineHolder;
    const note = ({ transactionMeta: { id, error } }: { transactionMeta: TransactionMeta }) => {
      if (error?.name === 'NoLongerDueError') setLapse({ id, reason: error.code as LapseReason });
    };
    controllerMessenger.subscribe('TransactionController:transactionRejected', note);
    return () => controllerMessenger.unsubscribe('TransactionController:transactionRejected', note);
  }, []);
  return lapse;
}

function describeCancellation(request: ApprovalRequest, lapse: Lapse | undefined): string {
  if (lapse?.id === request.id) return strings(`confirm.lapsed.${lapse.reason}`);
  if (isOwnPayment(request)) return strings('confirm.cancelled.payment');
  return strings('confirm.cancelled.request', { site: describeOrigin(request.origin) });
}
