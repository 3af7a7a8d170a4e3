/*
 * Sorts an earn screen into one kind of analytics event and answers two questions about it. Both
 * answers compare the same `type`, so at most one of them is true.
 */
import { EARN_EXPERIENCES, type EarnToken } from '../earnTokens/types';

type LoggingRequest = {
  earnToken: Pick<EarnToken, 'experience'> | undefined;
  isStablecoinLendingEnabled: boolean;
  token: { isETH?: boolean };
  /** "deposit"; any other value means a withdrawal. */
  actionType: string;
};

/** Chooses the events that a screen reports: lending, staking, or none. */
export function useEarnAnalyticsEventLogging(request: LoggingRequest) {
  const type = getLoggingType(request);
  return {
    shouldLogStablecoinEvent: () => type === 'LOG_STABLECOIN_LEND_EVENT' || type === 'LOG_STABLECOIN_WITHDRAWAL_EVENT',
    shouldLogStakingEvent: () => type === 'LOG_STAKING_EVENT',
  };
}

function getLoggingType({ earnToken, isStablecoinLendingEnabled, token, actionType }: LoggingRequest) {
  if (isStablecoinLendingEnabled && earnToken?.experience.type === EARN_EXPERIENCES.STABLECOIN_LENDING) {
    return actionType === 'deposit' ? 'LOG_STABLECOIN_LEND_EVENT' : 'LOG_STABLECOIN_WITHDRAWAL_EVENT';
  }
  // With the flag on, a token that is neither lending nor ether reports nothing. With it off,
  // every token counts as staking, even one with a lending experience.
  return isStablecoinLendingEnabled && !token.isETH ? 'SKIP_EVENT_LOGGING' : 'LOG_STAKING_EVENT';
}
