import { strings } from '~/locales/i18n';
import { FetchStatus } from './useTronStakeApy';

/** Message that explains why no rate is shown. */
export function getApyErrorMessage({
  hasValidApyDecimal,
  fetchStatus,
  errorMessage,
}: {
  hasValidApyDecimal: boolean;
  fetchStatus: FetchStatus;
  errorMessage?: string;
}): string | undefined {
  const unavailable = strings('stake.tron.estimated_rewards_api_unavailable');
  if (fetchStatus === FetchStatus.Error) return errorMessage?.trim() || unavailable;
  return fetchStatus === FetchStatus.Fetched && !hasValidApyDecimal ? unavailable : undefined;
}
