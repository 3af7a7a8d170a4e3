/*
 * Connects the server's quotes and payments to the strategy interface. Quotes come from
 * getServerQuotes, while execute and resume each build a way from their request and hand both to
 * the shared one-by-one functions. The class itself has no fields, so nothing is carried over
 * between calls.
 */
import type { Json } from '@nembra/primitives';
import { getPayStrategiesConfig } from '../../flags';
import { prefixError } from '../../payments/errors';
import { payOneByOne, resumeOneByOne } from '../../payments/payOneByOne';
import type {
  PayStrategy,
  PayStrategyExecuteRequest,
  PayStrategyQuotesRequest,
  PayStrategyResult,
  PayStrategyResumeRequest,
} from '../../types';
import { getServerQuotes, type ServerQuote } from './quotes';
import { createServerWay } from './submit';

/** Pays through the product's own server, which asks several providers. */
export class ServerStrategy implements PayStrategy<ServerQuote> {
  supports({ messenger }: PayStrategyQuotesRequest): boolean {
    return getPayStrategiesConfig(messenger).server.enabled;
  }

  getQuotes(request: PayStrategyQuotesRequest) {
    return getServerQuotes(request);
  }

  getBatchTransactions(): Json[] {
    return [];
  }

  execute(request: PayStrategyExecuteRequest<ServerQuote>) {
    return named(payOneByOne(request, createServerWay(request)));
  }

  resume(request: PayStrategyResumeRequest) {
    return named(resumeOneByOne(request, createServerWay(request)));
  }
}

async function named(payment: Promise<PayStrategyResult>): Promise<PayStrategyResult> {
  try {
    // The await matters: returning the bare promise would let a rejection skip the catch block and
    // reach the caller without the prefix.
    return await payment;
  } catch (error) {
    throw prefixError(error, 'Server submit: ');
  }
}
