/*
 * Connects the strategy interface to the functions that quote, submit and resume Relay payments.
 * It holds no state, so a new instance can resume what another one began.
 */
import { getPayStrategiesConfig } from '../../flags';
import type {
  PayStrategy,
  PayStrategyExecuteRequest,
  PayStrategyQuotesRequest,
  PayStrategyResumeRequest,
} from '../../types';
import { getRelayQuotes, type RelayOriginal } from './quotes';
import { resumeRelayQuotes, submitRelayQuotes } from './submit';

/** Pays through the Relay service, which swaps and bridges. */
export class RelayStrategy implements PayStrategy<RelayOriginal> {
  /**
   * The flag is read at each call, and the request's tokens and amounts play no part.
   */
  supports({ messenger }: PayStrategyQuotesRequest): boolean {
    return getPayStrategiesConfig(messenger).relay.enabled;
  }

  getQuotes(request: PayStrategyQuotesRequest) {
    return getRelayQuotes(request);
  }

  execute(request: PayStrategyExecuteRequest<RelayOriginal>) {
    return submitRelayQuotes(request);
  }

  resume(request: PayStrategyResumeRequest) {
    return resumeRelayQuotes(request);
  }
}
