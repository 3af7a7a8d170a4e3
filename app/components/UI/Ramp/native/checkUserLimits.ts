import type { TransakBuyQuote, TransakUserLimits } from '@nembra/ramps-controller';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { failSession } from '../headless/sessions';

/** The limits by the length of their period in days, the shortest first. */
const PERIODS = [
  { days: '1', period: 'daily' },
  { days: '30', period: 'monthly' },
  { days: '365', period: 'yearly' },
] as const;
type Period = (typeof PERIODS)[number]['period'];

export class LimitExceededError extends Error {
  override readonly name = 'LimitExceededError';

  constructor(
    readonly period: Period,
    readonly remaining: number,
    readonly currency: string,
  ) {
    super(
      strings('deposit.buildQuote.limitExceeded', {
        period: strings(`deposit.buildQuote.periods.${period}`),
        remaining: `${remaining} ${currency}`,
      }),
    );
  }
}

type LimitsStep = {
  currency: string;
  paymentMethodId?: string;
  headlessSessionId?: string;
  getUserLimits(currency: string, paymentMethodId: string, kycType: string): Promise<TransakUserLimits>;
  /** Handles an error as the purchase needs it. */
  onError(error: unknown, quote: TransakBuyQuote): void;
};

/**
 * Rejects if the purchase exceeds the user's limits with the native provider. If they cannot be read, the provider
 * itself decides.
 */
export async function checkUserLimits(
  quote: TransakBuyQuote,
  kycType: string,
  { currency, paymentMethodId = '', headlessSessionId, getUserLimits, onError }: LimitsStep,
): Promise<void> {
  try {
    const { remaining } = await getUserLimits(currency, paymentMethodId, kycType);
    const limits = PERIODS.map(({ days, period }) => ({ period, left: remaining?.[days] }));
    if (limits.some(({ left }) => left === undefined)) return;
    const exceeded = limits.find(({ left }) => quote.fiatAmount > Number(left));
    if (exceeded) throw new LimitExceededError(exceeded.period, Number(exceeded.left), currency);
  } catch (error) {
    if (error instanceof LimitExceededError) throw error;
    if (!headlessSessionId) {
      AppLogger.error(error, 'Failed to check user limits');
      return;
    }
    onError(error, quote);
    failSession(headlessSessionId, error);
    throw error;
  }
}
