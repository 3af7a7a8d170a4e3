import { isCustomActionQuote, type RampsQuote } from '@nembra/ramps-controller';
import { useQuery } from '@tanstack/react-query';
import { useSettled } from '~/hooks/useSettled';
import { strings } from '~/locales/i18n';
import { isProviderLimitError } from '~/util/ramps';
import { parseUserFacingError } from '../parseUserFacingError';
import { RAMPS_QUOTES_STALE_TIME_MS, rampsQuotesOptions } from '../queries/rampsQueries';

const TYPING_PAUSE_MS = 400;

type Purchase = {
  amount: number;
  assetId: string | undefined;
  walletAddress: string | null;
  providerId: string | undefined;
  paymentMethodId: string | undefined;
};

/**
 * The selected provider's quote for exactly this purchase. A quote for an earlier amount, token, method or account is
 * never returned.
 */
export function useBuyQuote({ amount, assetId, walletAddress, providerId, paymentMethodId }: Purchase): {
  quote: RampsQuote | undefined;
  isLoading: boolean;
  error: string | undefined;
} {
  const settledAmount = useSettled(amount, TYPING_PAUSE_MS);
  const isComplete = Boolean(amount > 0 && assetId && walletAddress && providerId && paymentMethodId);
  const { data, error, isFetching } = useQuery({
    ...rampsQuotesOptions({
      assetId: assetId ?? '',
      amount: settledAmount,
      walletAddress: walletAddress ?? '',
      providers: providerId ? [providerId] : [],
      paymentMethods: paymentMethodId ? [paymentMethodId] : [],
    }),
    enabled: isComplete && settledAmount === amount,
    // Quotes are updated while the user decides.
    refetchInterval: RAMPS_QUOTES_STALE_TIME_MS,
    retry: false,
  });
  if (!isComplete || settledAmount !== amount) return { quote: undefined, isLoading: isComplete, error: undefined };

  const quote = data?.success.find(
    (one) => one.provider === providerId && one.quote.paymentMethod === paymentMethodId && !isCustomActionQuote(one),
  );
  if (quote && !error) return { quote, isLoading: false, error: undefined };
  if (isFetching) return { quote: undefined, isLoading: true, error: undefined };
  const refusal = data?.error.find(({ provider }) => provider === providerId)?.error;
  const unavailable = strings('fiat_on_ramp.quote_unavailable');
  return {
    quote: undefined,
    isLoading: false,
    // Only the provider's messages about its limits are meant for the user.
    error: error ? parseUserFacingError(error, unavailable) : isProviderLimitError(refusal) ? refusal : unavailable,
  };
}
