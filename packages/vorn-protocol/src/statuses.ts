/** Where an order stands. A back end may name further steps in between, so an answer's status stays a text. */
export const VornOrderStatus = {
  WaitingPayment: 'WAITING_PAYMENT',
  Cancelled: 'CANCELLED',
  Expired: 'EXPIRED',
} as const;

/** How many legs of an order's payment are booked. */
export const VornPaymentStatus = { Partial: 'PARTIAL', Complete: 'COMPLETE' } as const;

export const VornRedemptionStatus = {
  WaitingVorn: 'WAITING_VORN',
  VornConfirmed: 'VORN_CONFIRMED',
  VornCustodied: 'VORN_CUSTODIED',
  /** The USDT is paid out: the record carries the hash. */
  PayoutConfirmed: 'U_CONFIRMED',
  Completed: 'COMPLETED',
  Refunded: 'REFUNDED',
} as const;
