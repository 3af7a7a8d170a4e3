export const approveHost = (hostname: string) => ({ type: 'APPROVE_HOST', hostname }) as const;
export const rejectHost = (hostname: string) => ({ type: 'REJECT_HOST', hostname }) as const;
/** Records when a recovery phrase was shown. */
export const recordSRPRevealTimestamp = (timestamp: number) =>
  ({ type: 'RECORD_SRP_REVEAL_TIMESTAMP', timestamp }) as const;
