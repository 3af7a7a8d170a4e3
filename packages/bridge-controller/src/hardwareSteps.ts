/*
 * Models the progress of signing a swap, bridge or send on a hardware wallet. A start event sets
 * up the list of steps, either given explicitly or derived from a count, and later events move
 * single steps to signing, signed or rejected. The state is passed in and a new one returned, so
 * nothing is shared or mutated here. Start has to come first, because the other events look for a
 * matching step in the existing list.
 */
import { isEvmTransactionData } from './quotes/checkQuote';
import type { QuoteResponse } from './quotes/types';

export const HardwareWalletsSwapsStepKind = {
  Approval: 'approval',
  Transaction: 'transaction',
  FeeTransfer: 'fee_transfer',
} as const;
export type HardwareWalletsSwapsStepKind =
  (typeof HardwareWalletsSwapsStepKind)[keyof typeof HardwareWalletsSwapsStepKind];

/**
 * The last three values must equal the event types of the same name, because applyHardwareEvent
 * stores the event's type as the step's status.
 */
export const HardwareWalletsSwapsStepStatus = {
  Waiting: 'waiting',
  Signing: 'signing',
  Signed: 'signed',
  Rejected: 'rejected',
} as const;
export type HardwareWalletsSwapsStepStatus =
  (typeof HardwareWalletsSwapsStepStatus)[keyof typeof HardwareWalletsSwapsStepStatus];

export const HardwareWalletsSwapsEventType = {
  Start: 'start',
  Signing: 'signing',
  Signed: 'signed',
  Rejected: 'rejected',
  TransactionFailed: 'transaction_failed',
} as const;
export type HardwareWalletsSwapsEventType =
  (typeof HardwareWalletsSwapsEventType)[keyof typeof HardwareWalletsSwapsEventType];

export const Flow = { Bridge: 'bridge', Send: 'send' } as const;
export type Flow = (typeof Flow)[keyof typeof Flow];

/** A transaction that the hardware device has to sign. */
export type HardwareWalletsSwapsStep = {
  kind: HardwareWalletsSwapsStepKind;
  status: HardwareWalletsSwapsStepStatus;
  /** The address of the spender, the recipient or the fee's receiver. */
  address?: string;
  /** The approved or traded token. */
  symbol?: string;
};

/**
 * The kind decides which step is meant; the index is only a hint, checked by findStepIndexByKind.
 */
type StepEvent = { payload: { stepKind: HardwareWalletsSwapsStepKind; stepIndex?: number } };
export type HardwareWalletsSwapsEvent =
  | {
      type: typeof HardwareWalletsSwapsEventType.Start;
      payload: {
        totalSteps: number;
        spenderAddress?: string;
        recipientAddress?: string;
        flow?: Flow;
        feeRecipientAddress?: string;
        /** Replaces the steps that would be derived from `totalSteps`. */
        steps?: readonly Omit<HardwareWalletsSwapsStep, 'status'>[];
      };
    }
  | ({ type: typeof HardwareWalletsSwapsEventType.Signing } & StepEvent)
  | ({ type: typeof HardwareWalletsSwapsEventType.Signed } & StepEvent)
  | ({ type: typeof HardwareWalletsSwapsEventType.Rejected } & StepEvent)
  | { type: typeof HardwareWalletsSwapsEventType.TransactionFailed };

const { Approval, FeeTransfer, Transaction } = HardwareWalletsSwapsStepKind;
const { Rejected, Signed, Waiting } = HardwareWalletsSwapsStepStatus;

/** Whether the step was neither signed nor rejected. */
export const isOpenStep = ({ status }: HardwareWalletsSwapsStep) => status !== Signed && status !== Rejected;

/**
 * An approval of any format adds a step, but addresses are filled in only for EVM transactions.
 * For other chains they stay undefined.
 */
export function buildStartPayload({
  approval,
  trade,
}: Pick<QuoteResponse, 'approval' | 'trade'>): Extract<HardwareWalletsSwapsEvent, { type: 'start' }> {
  return {
    type: HardwareWalletsSwapsEventType.Start,
    payload: {
      totalSteps: approval ? 2 : 1,
      spenderAddress: isEvmTransactionData(approval) ? approval.to : undefined,
      recipientAddress: isEvmTransactionData(trade) ? trade.to : undefined,
    },
  };
}

/** The parts of a quote that determine its steps. */
export type TradeToSign = {
  quote: { srcAsset: { symbol: string } };
  approval?: unknown;
  resetApproval?: unknown;
  trade: unknown;
};

/** What a device has to sign for several trades, in signing order. */
export function listTradeSteps(trades: readonly TradeToSign[]): Omit<HardwareWalletsSwapsStep, 'status'>[] {
  return trades.flatMap(({ approval, quote, resetApproval, trade }) => {
    const { symbol } = quote.srcAsset;
    const addressOf = (call: unknown) => (isEvmTransactionData(call) ? call.to : undefined);
    // The order matters, since it is the signing order: reset, approval, trade. For example, a
    // trade with both approvals followed by one with none gives approval, approval, transaction,
    // transaction.
    return [
      ...(resetApproval ? [{ kind: Approval, address: addressOf(resetApproval), symbol }] : []),
      ...(approval ? [{ kind: Approval, address: addressOf(approval), symbol }] : []),
      { kind: Transaction, address: addressOf(trade), symbol },
    ];
  });
}

/**
 * Derives the steps from their count alone. With a count of 2, a bridge gives approval then
 * transaction, and a send gives transaction then fee transfer. A count of 1 gives a lone
 * transaction in either flow, and 0 gives an empty list.
 */
export function buildSteps(
  count: number,
  spenderAddress: string | undefined,
  recipientAddress: string | undefined,
  flow: Flow = Flow.Bridge,
  feeRecipientAddress?: string,
): HardwareWalletsSwapsStep[] {
  return Array.from({ length: count }, (_, index) => {
    if (flow === Flow.Bridge && count > 1 && index === 0) {
      return { kind: Approval, status: Waiting, address: spenderAddress };
    }
    if (flow === Flow.Send && count > 1 && index === count - 1) {
      return { kind: FeeTransfer, status: Waiting, address: feeRecipientAddress };
    }
    return { kind: Transaction, status: Waiting, address: recipientAddress };
  });
}

/** Returns `hint` if it is an open step of this kind, or else the first one; -1 if there is none. */
export function findStepIndexByKind(
  steps: readonly HardwareWalletsSwapsStep[],
  kind: HardwareWalletsSwapsStepKind,
  hint?: number,
): number {
  const hinted = hint === undefined ? undefined : steps[hint];
  // A hint that is out of range, of another kind or already closed is ignored, so a repeated event
  // moves on to the next open step of its kind.
  if (hinted?.kind === kind && isOpenStep(hinted)) return hint as number;
  return steps.findIndex((step) => step.kind === kind && isOpenStep(step));
}

/** How to end a progress screen that is still open after the device has finished. */
export function reconcileStuckProgress(
  steps: readonly HardwareWalletsSwapsStep[],
): { action: 'navigate' } | { action: 'dispatch'; event: HardwareWalletsSwapsEvent } {
  const open = steps.filter(isOpenStep);
  const [last] = open;
  // Rejected steps are not open either, so a list of only signed and rejected steps also
  // navigates, as does an empty one.
  if (!last) return { action: 'navigate' };
  // A single open step is taken as signed, but with several open ones the run is treated as
  // failed.
  if (open.length > 1) return { action: 'dispatch', event: { type: HardwareWalletsSwapsEventType.TransactionFailed } };
  // The filter keeps the same objects, so indexOf finds the position in the full list. With the
  // statuses signed and signing, the event points to index 1.
  const payload = { stepKind: last.kind, stepIndex: steps.indexOf(last) };
  return { action: 'dispatch', event: { type: HardwareWalletsSwapsEventType.Signed, payload } };
}

export type HardwareWalletsSwapsState = { steps: HardwareWalletsSwapsStep[]; hasFailed: boolean };

/**
 * A reducer: start replaces all steps and clears an earlier failure, a failure keeps the steps as
 * they are, and the rest change or insert one step.
 */
export function applyHardwareEvent(
  { steps, hasFailed }: HardwareWalletsSwapsState,
  event: HardwareWalletsSwapsEvent,
): HardwareWalletsSwapsState {
  if (event.type === HardwareWalletsSwapsEventType.Start) {
    const { totalSteps, spenderAddress, recipientAddress, flow, feeRecipientAddress } = event.payload;
    const built =
      event.payload.steps?.map((step) => ({ ...step, status: Waiting })) ??
      buildSteps(totalSteps, spenderAddress, recipientAddress, flow, feeRecipientAddress);
    return { steps: built, hasFailed: false };
  }
  if (event.type === HardwareWalletsSwapsEventType.TransactionFailed) return { steps, hasFailed: true };
  const { stepIndex, stepKind: kind } = event.payload;
  const index = findStepIndexByKind(steps, kind, stepIndex);
  // The first open step of any kind, which marks where an unplanned step belongs. It is -1 once
  // all are closed, and the symbol is then undefined.
  const next = steps.findIndex(isOpenStep);
  const { symbol } = steps[next] ?? {};
  // Only a signing event may insert a step. For example, with a signed and a waiting transaction,
  // signing an approval finds no match, so the approval goes in at index 1, before the waiting
  // trade and with its symbol.
  if (index === -1 && next !== -1 && event.type === HardwareWalletsSwapsEventType.Signing) {
    // An earlier sale uses up the allowance that the quote relied on, so the trade needs an approval of its own.
    const added = { kind, status: event.type, symbol };
    return { steps: [...steps.slice(0, next), added, ...steps.slice(next)], hasFailed };
  }
  // An index of -1 matches no position, so an event without a matching step leaves every status
  // unchanged.
  const changed = steps.map((step, position) => (position === index ? { ...step, status: event.type } : step));
  return { steps: changed, hasFailed };
}
