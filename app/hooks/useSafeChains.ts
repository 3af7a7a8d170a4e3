import { fetchJson } from '@nembra/controller-host';
import { ChainNumberSchema, LabelSchema, usableEntries } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import * as v from 'valibot';
import { DAY } from '~/constants/time';
import { buildSettings } from '~/platform/build-settings';
import { selectUseSafeChainsListValidation } from '~/selectors/preferencesController';

const SafeChainsSchema = usableEntries(
  v.object({ chainId: ChainNumberSchema, name: LabelSchema, nativeCurrency: v.object({ symbol: LabelSchema }) }),
);
export type SafeChain = v.InferOutput<typeof SafeChainsSchema>[number];

/** The public list of EVM chains. It is not loaded if the user has switched off the check of network details. */
export function useSafeChains({ isNeeded = true } = {}): { safeChains?: SafeChain[]; error: Error | null } {
  const { data: safeChains, error } = useQuery({
    queryKey: ['safeChains'],
    queryFn: async () => v.parse(SafeChainsSchema, await fetchJson(`${buildSettings.chainListUrl}/chains.json`)),
    enabled: useSelector(selectUseSafeChainsListValidation) && isNeeded,
    staleTime: DAY,
  });
  return { safeChains, error };
}
