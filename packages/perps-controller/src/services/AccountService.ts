/*
 * Checks a withdrawal, records it in a book, sends it through the provider and settles the record
 * with the outcome. The order matters: until `book.open` has resolved nothing has been sent, so an
 * error there simply ends the call with a failed result. After that, `#send` turns a thrown error
 * into a result too, so the opened record gets settled either way. `validateWithdrawal` can also
 * be called alone, and then it logs and rethrows.
 */
import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsServiceContext } from '../types/context';
import type { PerpsPlatformDependencies } from '../types/platform';
import type { PerpsProvider } from '../types/provider';
import type { PerpsValidationResult, PerpsWithdrawParams, PerpsWithdrawResult } from '../types/records';
import { createErrorResult, ensureError } from '../utils/errors';

/** Stores a withdrawal before it is sent, so that it is known after the app was killed. */
export type WithdrawalBook = {
  /** Resolves to the id of the request once it is on disk. */
  open(params: PerpsWithdrawParams): Promise<string>;
  settle(requestId: string, result: PerpsWithdrawResult): void;
};

type Request = { provider: PerpsProvider; params: PerpsWithdrawParams };

/** Withdraws money from the exchange. */
export class AccountService {
  readonly #infrastructure: Pick<PerpsPlatformDependencies, 'logger'>;

  constructor(infrastructure: Pick<PerpsPlatformDependencies, 'logger'>) {
    this.#infrastructure = infrastructure;
  }

  async validateWithdrawal({ provider, params }: Request): Promise<PerpsValidationResult> {
    try {
      return await provider.validateWithdrawal(params);
    } catch (error) {
      this.#report(error, 'validateWithdrawal', { params });
      throw error;
    }
  }

  async withdraw({
    provider,
    params,
    context,
    book,
    refreshAccountState,
  }: Request & {
    context: PerpsServiceContext;
    book: WithdrawalBook;
    refreshAccountState(): Promise<unknown>;
  }): Promise<PerpsWithdrawResult> {
    let requestId: string;
    try {
      const validation = await this.validateWithdrawal({ provider, params });
      if (!validation.isValid) return { success: false, error: validation.error };
      // A throw here ends the withdrawal before anything is recorded. `#send` asks again, because
      // `book.open` is awaited in between and the answer may have changed by then.
      context.checkTrader?.();
      requestId = await book.open(params);
    } catch (error) {
      return createErrorResult(error, { success: false });
    }
    const result = await this.#send(provider, params, context);
    book.settle(requestId, result);
    if (result.success) {
      // Not awaited, so the caller gets the result at once. A rejected refresh is logged and does
      // not turn a sent withdrawal into a failed one.
      refreshAccountState().catch((error) => this.#report(error, 'withdraw', { operation: 'refreshAccountState' }));
    }
    return result;
  }

  async #send(
    provider: PerpsProvider,
    params: PerpsWithdrawParams,
    { checkTrader }: PerpsServiceContext,
  ): Promise<PerpsWithdrawResult> {
    try {
      checkTrader?.();
      return await provider.withdraw(params);
    } catch (error) {
      return createErrorResult(error, { success: false });
    }
  }

  #report(error: unknown, method: string, data: Record<string, unknown>): void {
    const name = `AccountService.${method}`;
    const tags = { feature: PERPS_CONSTANTS.FeatureName };
    this.#infrastructure.logger.error(ensureError(error, name), { tags, context: { name, data } });
  }
}
