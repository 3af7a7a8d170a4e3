/*
 * Hands each stage of a fiat payment to the function that does it, and gives failures of sending
 * and resuming a common prefix.
 */
import { prefixError } from '../../payments/errors';
import type {
  PayStrategy,
  PayStrategyExecuteRequest,
  PayStrategyQuotesRequest,
  PayStrategyResult,
  PayStrategyResumeRequest,
} from '../../types';
import type { FiatQuote } from './fees';
import { getFiatQuotes } from './quotes';
import { resumeFiatPayment, submitFiatQuotes } from './submit';

/** Buys a coin with money and converts it into the required token. */
export class FiatStrategy implements PayStrategy<FiatQuote> {
  getQuotes(request: PayStrategyQuotesRequest) {
    return getFiatQuotes(request);
  }

  execute(request: PayStrategyExecuteRequest<FiatQuote>) {
    return named(submitFiatQuotes(request));
  }

  resume(request: PayStrategyResumeRequest) {
    return named(resumeFiatPayment(request));
  }
}

/**
 * Awaiting inside the try is what catches a rejected payment. A result without a hash is thrown
 * there too, so it gets the same prefix and is not returned as a success.
 */
async function named(payment: Promise<PayStrategyResult>): Promise<PayStrategyResult> {
  try {
    const result = await payment;
    if (!result.transactionHash) throw new Error('Missing transaction hash');
    return result;
  } catch (error) {
    throw prefixError(error, 'Fiat: ');
  }
}
