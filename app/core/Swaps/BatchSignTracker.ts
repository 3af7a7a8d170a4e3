import {
  type HardwareWalletsSwapsEvent,
  HardwareWalletsSwapsEventType,
  HardwareWalletsSwapsStepKind,
} from '@nembra/bridge-controller';
import { isSameAddress, ORIGIN_NEMBRA } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { hardwareWalletSession } from '~/core/HardwareWallets';

const APPROVAL_TYPES: readonly unknown[] = [TransactionType.bridgeApproval, TransactionType.swapApproval];

/** The transaction types that can belong to one of the wallet's own trades. */
export const ALL_BATCH_TYPES: readonly unknown[] = [
  ...APPROVAL_TYPES,
  TransactionType.bridge,
  TransactionType.swap,
  TransactionType.gasPayment,
];

const { Rejected, Signed, Signing, TransactionFailed } = HardwareWalletsSwapsEventType;

/** The event for each status of a transaction. Other statuses say nothing about the device. */
const EVENTS = new Map<TransactionStatus, typeof Rejected | typeof Signed | typeof Signing>([
  [TransactionStatus.approved, Signing],
  [TransactionStatus.signed, Signed],
  [TransactionStatus.dropped, Rejected],
  [TransactionStatus.rejected, Rejected],
]);

type BatchSignTrackerOptions = {
  fromAddress: string;
  /** The payment that is signed together with its fee. It existed before the tracker. */
  sendId?: string;
  onEvent(event: HardwareWalletsSwapsEvent): void;
};

/**
 * Follows the transactions that a device signs one after the other, and reports each step. The wallet sends its trades
 * without further approvals, so there is no request that a site could replace.
 */
export class BatchSignTracker {
  readonly #fromAddress: string;
  readonly #onEvent: (event: HardwareWalletsSwapsEvent) => void;
  readonly #messenger = EngineHolder.controllerMessenger;
  /** The transactions of earlier flows. */
  readonly #foreignIds: ReadonlySet<string>;
  readonly #sendId: string | undefined;
  /** The last event that was reported for each transaction. */
  readonly #told = new Map<string, string>();
  #isCancelling = false;

  constructor({ fromAddress, sendId, onEvent }: BatchSignTrackerOptions) {
    this.#fromAddress = fromAddress;
    this.#sendId = sendId;
    this.#onEvent = onEvent;
    const { transactions } = EngineHolder.context.TransactionController.state;
    this.#foreignIds = new Set(transactions.map(({ id }) => id));
    this.#messenger.subscribe('TransactionController:transactionStatusUpdated', this.#onStatus);
    this.#messenger.subscribe('KeyringController:lock', this.#onLock);
  }

  /** Stops the requests to the device for all remaining steps. Signed transactions have already been sent. */
  cancelCurrentBatch(): void {
    this.#isCancelling = true;
    const { BridgeStatusController, TransactionController } = EngineHolder.context;
    BridgeStatusController.cancelSubmission();
    for (const transaction of TransactionController.state.transactions.filter(this.#isTracked)) {
      if (transaction.status === TransactionStatus.approved) TransactionController.cancelTransaction(transaction.id);
    }
    // Otherwise the sheet would still ask for a signature that is no longer needed.
    hardwareWalletSession.cancelFor(this.#fromAddress);
  }

  stop(): void {
    this.#messenger.unsubscribe('TransactionController:transactionStatusUpdated', this.#onStatus);
    this.#messenger.unsubscribe('KeyringController:lock', this.#onLock);
  }

  /** Otherwise the wallet would ask for the next step after the unlock, when the trade's screen is gone. */
  readonly #onLock = (): void => this.cancelCurrentBatch();

  readonly #isTracked = ({ batchId, id, origin, txParams, type }: TransactionMeta): boolean => {
    if (origin !== ORIGIN_NEMBRA || !isSameAddress(txParams.from, this.#fromAddress)) return false;
    if (id === this.#sendId) return true;
    const isOfBatch =
      batchId !== undefined && (this.#sendId !== undefined || type === TransactionType.tokenMethodTransfer);
    return (ALL_BATCH_TYPES.includes(type) || isOfBatch) && !this.#foreignIds.has(id);
  };

  readonly #onStatus = ({ transactionMeta }: { transactionMeta: TransactionMeta }): void => {
    if (!this.#isTracked(transactionMeta)) return;
    const { id, status, type } = transactionMeta;
    if (status === TransactionStatus.approved && this.#isCancelling) {
      EngineHolder.context.TransactionController.cancelTransaction(id);
      return;
    }
    const event = status === TransactionStatus.failed ? TransactionFailed : EVENTS.get(status);
    const told = this.#told.get(id);
    // A signed transaction may still be dropped when a later step is refused. That does not change its reported event.
    if (!event || told === event || (told === Signed && event === Rejected)) return;
    this.#told.set(id, event);
    if (event === TransactionFailed) this.#onEvent({ type: event });
    else this.#onEvent({ type: event, payload: { stepKind: this.#resolveStepKind(type) } });
  };

  #resolveStepKind(type: TransactionMeta['type']): HardwareWalletsSwapsStepKind {
    if (type === TransactionType.gasPayment) return HardwareWalletsSwapsStepKind.FeeTransfer;
    if (this.#sendId) return HardwareWalletsSwapsStepKind.Transaction;
    if (APPROVAL_TYPES.includes(type)) return HardwareWalletsSwapsStepKind.Approval;
    const isTrade = type === TransactionType.swap || type === TransactionType.bridge;
    return isTrade ? HardwareWalletsSwapsStepKind.Transaction : HardwareWalletsSwapsStepKind.FeeTransfer;
  }
}
