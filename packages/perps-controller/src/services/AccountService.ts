import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsServiceContext } from '../types/context';
import type { PerpsPlatformDependencies } from '../types/platform';
import type { PerpsProvider } from '../types/provider';
import type { PerpsValidationResult, PerpsWithdrawParams, PerpsWithdrawResult } from '../types/records';
import { createErrorResult, ensureError } from '../utils/errors';

/** Stores a withdrawal before it is sent, so that it is known after the app was killed. */
export type WithdrawalBook = {
  /** Resolves once the request is on disk. */
  open(params: PerpsWithdrawParams): Promise<{ id: string } & Pick<PerpsWithdrawParams, 'isRepeated'>>;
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
    let request: Awaited<ReturnType<WithdrawalBook['open']>>;
    try {
      const validation = await this.validateWithdrawal({ provider, params });
      if (!validation.isValid) return { success: false, error: validation.error };
      context.checkTrader?.();
      request = await book.open(params);
    } catch (error) {
      return createErrorResult(error, { success: false });
    }
    const { id, isRepeated } = request;
    const result = await this.#send(provider, { ...params, isRepeated }, context);
    book.settle(id, result);
    if (result.success) {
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
