/** The known statuses of an order. A back end may add further ones, so a response's status is typed as a string. */
export const VornOrderStatus = {
  WaitingPayment: 'WAITING_PAYMENT',
  /** Completely paid; its position is being created. */
  PowerFunded: 'POWER_FUNDED',
  Completed: 'COMPLETED',
  Cancelled: 'CANCELLED',
  Expired: 'EXPIRED',
  Refunded: 'REFUNDED',
} as const;

/** How much of an order's payment has been booked. */
export const VornPaymentStatus = { Partial: 'PARTIAL', Complete: 'COMPLETE' } as const;

export const VornPaymentLegStatus = {
  WaitingPayment: 'WAITING_PAYMENT',
  /** The transaction is known but not booked yet. */
  Confirming: 'CONFIRMING',
  Paid: 'PAID',
  Refunded: 'REFUNDED',
} as const;

export const VornPositionStatus = { Active: 'ACTIVE', Released: 'RELEASED' } as const;

/** The status of a release or a claim, whose VORN the programme pays out. */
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
  /** The USDT is paid out, and the record contains the hash. */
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
  /** The points are reserved, and the fee is not paid yet. */
  Signed: 'SIGNED',
  /** The fee's transaction is known but not booked yet. */
  Confirming: 'CONFIRMING',
  /** The VORN is about to be sent. */
  Queued: 'QUEUED',
  Completed: 'COMPLETED',
  Cancelled: 'CANCELLED',
  Expired: 'EXPIRED',
} as const;

const FINAL_STATUSES = ['COMPLETED', 'CANCELLED', 'EXPIRED', 'FAILED', 'REFUNDED', 'RELEASED'];

/** Whether the status of an order, a release, a claim or a redemption is final. */
export function isFinalVornStatus(status: string): boolean {
  return FINAL_STATUSES.includes(status);
}
