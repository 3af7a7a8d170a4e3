export const RPC_REQUEST_REJECTED_BY_USER = 'ORIGIN_THROTTLING/REQUEST_REJECTED_BY_USER';
export const BLOCK_ORIGIN = 'ORIGIN_THROTTLING/BLOCK_ORIGIN';
export const RESET_ORIGIN_SPAM_STATE = 'ORIGIN_THROTTLING/RESET_ORIGIN_SPAM_STATE';

/** Counts a refused request of a site. */
export const onRPCRequestRejectedByUser = (origin: string) =>
  ({ type: RPC_REQUEST_REJECTED_BY_USER, origin, now: Date.now() }) as const;
/** Blocks a site for a minute from now on. */
export const blockOrigin = (origin: string) => ({ type: BLOCK_ORIGIN, origin, now: Date.now() }) as const;
/** Clears a site's count, so that it can make requests again. */
export const resetOriginSpamState = (origin: string) => ({ type: RESET_ORIGIN_SPAM_STATE, origin }) as const;
