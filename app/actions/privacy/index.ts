export const approveHost = (hostname: string) => ({ type: 'APPROVE_HOST', hostname }) as const;
export const rejectHost = (hostname: string) => ({ type: 'REJECT_HOST', hostname }) as const;
/** Notes that a recovery phrase has been shown, and when. */
export const recordSRPRevealTimestamp = (timestamp: number) =>
  ({ type: 'RECORD_SRP_REVEAL_TIMESTAMP', timestamp }) as const;
