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

/** What may belong to a trade of the wallet's own. */
export const ALL_BATCH_TYPES: readonly unknown[] = [
  ...APPROVAL_TYPES,
  TransactionType.bridge,
  TransactionType.swap,
  TransactionType.gasPayment,
];

const { Rejected, Signed, Signing, TransactionFailed } = HardwareWalletsSwapsEventType;

/** By the status that a transaction has reached. Others say nothing of the device. */
const EVENTS = new Map<TransactionStatus, typeof Rejected | typeof Signed | typeof Signing>([
  [TransactionStatus.approved, Signing],
  [TransactionStatus.signed, Signed],
  [TransactionStatus.dropped, Rejected],
  [TransactionStatus.rejected, Rejected],
]);

type BatchSignTrackerOptions = {
  fromAddress: string;
  /** The payment that is signed together with its fee. It was there before the flow. */
  sendId?: string;
  onEvent(event: HardwareWalletsSwapsEvent): void;
};

/**
 * Follows the transactions that a device signs one after the other, and tells of each step. The wallet sends its trades
 * without asking again, so it has no request to accept: nothing of a site can slip in between.
 */
export class BatchSignTracker {
  readonly #fromAddress: string;
  readonly #onEvent: (event: HardwareWalletsSwapsEvent) => void;
  readonly #messenger = EngineHolder.controllerMessenger;
  /** Those of an earlier flow. */
  readonly #foreignIds: ReadonlySet<string>;
  readonly #sendId: string | undefined;
  /** The last thing that was told of each transaction. */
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

  /** Has the device left alone with all that is still to come. What is signed has left. */
  cancelCurrentBatch(): void {
    this.#isCancelling = true;
    const { BridgeStatusController, TransactionController } = EngineHolder.context;
    BridgeStatusController.cancelSubmission();
    for (const transaction of TransactionController.state.transactions.filter(this.#isTracked)) {
      if (transaction.status === TransactionStatus.approved) TransactionController.cancelTransaction(transaction.id);
    }
    // Else the sheet would go on leading to the device, for what nobody sends any more.
    hardwareWalletSession.cancelFor(this.#fromAddress);
  }

  stop(): void {
    this.#messenger.unsubscribe('TransactionController:transactionStatusUpdated', this.#onStatus);
    this.#messenger.unsubscribe('KeyringController:lock', this.#onLock);
  }

  /** Else a wallet that opens again would ask for the next step of a trade that nobody looks at any more. */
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
    // What is signed may still be taken back with the step that was refused after it.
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
