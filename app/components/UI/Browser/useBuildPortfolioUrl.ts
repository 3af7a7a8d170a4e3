import { useSelector } from 'react-redux';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { buildPortfolioUrl } from '~/util/browser';

/** Builds addresses of our own pages, which include the user's consent settings. */
export function useBuildPortfolioUrl() {
  const { isEnabled } = useAnalytics();
  const marketingEnabled = useSelector(({ security }: RootState) => Boolean(security.dataCollectionForMarketing));
  return (baseUrl: string, params: Record<string, string | boolean | undefined> = {}) =>
    buildPortfolioUrl(baseUrl, { marketingEnabled, metricsEnabled: isEnabled(), ...params });
}
