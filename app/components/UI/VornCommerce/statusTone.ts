export type StatusTone = 'success' | 'error' | 'warning' | 'info';

/** The first match counts: received VORN does not complete a redemption, and a refund is no success. */
const TONES: [pattern: RegExp, tone: StatusTone][] = [
  [/VORN_CONFIRMED|VORN_CUSTODIED|POWER_FUNDED/, 'warning'],
  [/REFUNDED/, 'error'],
  [/COMPLETED|ACTIVE|CONFIRMED|FINALIZED|FUNDED|PAID|RELEASED/, 'success'],
  [/FAILED|CANCELLED|EXPIRED/, 'error'],
  [/WAITING|PENDING|PARTIAL|REVIEW|QUEUED|BROADCAST|DETECTED|CONFIRMING/, 'warning'],
];

export function getStatusTone(status: string): StatusTone {
  return TONES.find(([pattern]) => pattern.test(status))?.[1] ?? 'info';
}
