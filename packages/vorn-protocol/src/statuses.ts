/** Where an order stands. A back end may name further steps in between, so an answer's status stays a text. */
export const VornOrderStatus = {
  WaitingPayment: 'WAITING_PAYMENT',
  /** Paid whole: its position is being opened. */
  PowerFunded: 'POWER_FUNDED',
  Completed: 'COMPLETED',
  Cancelled: 'CANCELLED',
  Expired: 'EXPIRED',
  Refunded: 'REFUNDED',
} as const;

/** How many legs of an order's payment are booked. */
export const VornPaymentStatus = { Partial: 'PARTIAL', Complete: 'COMPLETE' } as const;

export const VornPaymentLegStatus = {
  WaitingPayment: 'WAITING_PAYMENT',
  /** Its transaction is known and not booked yet. */
  Confirming: 'CONFIRMING',
  Paid: 'PAID',
  Refunded: 'REFUNDED',
} as const;

export const VornPositionStatus = { Active: 'ACTIVE', Released: 'RELEASED' } as const;

/** Of a release or a claim, whose VORN the programme pays out. */
export const VornPayoutStatus = {
  Queued: 'QUEUED',
  Released: 'RELEASED',
  Completed: 'COMPLETED',
  Failed: 'FAILED',
} as const;

export const VornRedemptionStatus = {
  WaitingVorn: 'WAITING_VORN',
  VornConfirmed: 'VORN_CONFIRMED',
  VornCustodied: 'VORN_CUSTODIED',
  /** The USDT is paid out: the record carries the hash. */
  PayoutConfirmed: 'U_CONFIRMED',
  Completed: 'COMPLETED',
  Expired: 'EXPIRED',
  Refunded: 'REFUNDED',
} as const;

export const VornPurchaseStatus = {
  WaitingPayment: 'WAITING_PAYMENT',
  Confirming: 'CONFIRMING',
  Complete: 'COMPLETE',
  Cancelled: 'CANCELLED',
  Expired: 'EXPIRED',
  Refunded: 'REFUNDED',
} as const;

export const VornPrivateClaimStatus = {
  Quoted: 'QUOTED',
  /** The points are held, and the fee is awaited. */
  Signed: 'SIGNED',
  /** The fee's transaction is known and not booked yet. */
  Confirming: 'CONFIRMING',
  /** The VORN is about to be sent. */
  Queued: 'QUEUED',
  Completed: 'COMPLETED',
  Cancelled: 'CANCELLED',
  Expired: 'EXPIRED',
} as const;

const FINAL_STATUSES = ['COMPLETED', 'CANCELLED', 'EXPIRED', 'FAILED', 'REFUNDED', 'RELEASED'];

/** Whether an order, a release, a claim or a redemption has ended. */
export function isFinalVornStatus(status: string): boolean {
  return FINAL_STATUSES.includes(status);
}
