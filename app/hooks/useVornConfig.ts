import { queryOptions, useQuery } from '@tanstack/react-query';
import { getVornApiBaseUrl, getVornPublicConfig } from '~/util/vorn';

const FRESH_MS = 60_000;

export const vornConfigQuery = () =>
  queryOptions({
    queryKey: ['vorn', 'public-config', getVornApiBaseUrl()],
    queryFn: () => getVornPublicConfig(),
    staleTime: FRESH_MS,
  });

/** The programme's configuration. When a later read fails, the last known one stays. */
export const useVornConfig = () => useQuery(vornConfigQuery());
