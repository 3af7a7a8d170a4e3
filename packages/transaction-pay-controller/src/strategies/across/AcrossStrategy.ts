/*
 * Decides whether a payment can go through Across and hands each stage to the code that does the
 * work. Executing and resuming both build a new way from their own request, as the class keeps no
 * state between calls.
 */
import { getPayStrategiesConfig } from '../../flags';
import { payOneByOne, resumeOneByOne } from '../../payments/payOneByOne';
import type {
  PayStrategy,
  PayStrategyExecuteRequest,
  PayStrategyQuotesRequest,
  PayStrategyResumeRequest,
} from '../../types';
import { type AcrossQuote, getAcrossQuotes } from './quotes';
import { createAcrossWay } from './submit';

/** Pays by a deposit that the Across protocol fills on the target chain. */
export class AcrossStrategy implements PayStrategy<AcrossQuote> {
  /**
   * One unusual request refuses the whole batch. An undefined `atomic` still counts as ordinary;
   * only an explicit false refuses.
   */
  supports({ messenger, requests }: PayStrategyQuotesRequest): boolean {
    // Across only accepts payments that the account sends itself.
    const isOrdinary = requests.every(
      ({ atomic, isHyperliquidSource, isPolymarketDepositWallet, paymentOverride }) =>
        atomic !== false && !isHyperliquidSource && !isPolymarketDepositWallet && !paymentOverride,
    );
    return isOrdinary && getPayStrategiesConfig(messenger).across.enabled;
  }

  getQuotes(request: PayStrategyQuotesRequest) {
    return getAcrossQuotes(request);
  }

  execute(request: PayStrategyExecuteRequest<AcrossQuote>) {
    return payOneByOne(request, createAcrossWay(request));
  }

  resume(request: PayStrategyResumeRequest) {
    return resumeOneByOne(request, createAcrossWay(request));
  }
}
