import { wait } from '@nembra/controller-host';
import { formatChainIdToCaip } from '@nembra/primitives';
import { skipToken, useIsMutating, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import type { TokenPage } from '~/components/UI/TokenDetails';
import { fetchStellarAssets, requestStellarChangeTrustOptAdd, requestStellarChangeTrustOptDelete } from '~/core/Moxels';
import { strings } from '~/locales/i18n';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { showAlert } from '~/util/alert';
import { isAssetSupportActivation } from '~/util/assets';
import { AppLogger } from '~/util/logger';

/** The network closes a ledger every few seconds. */
const LOOK_EVERY_MS = 2_000;
const MOST_LOOKS = 30;

export type ActivatableToken = Pick<TokenPage['token'], 'assetId' | 'chainId'>;

/** Whether the selected account can hold a token that must be activated first. Undefined for all other tokens. */
export function useAssetActivation({ assetId, chainId }: ActivatableToken) {
  const queryClient = useQueryClient();
  const account = useSelector(selectSelectedInternalAccountByScope)(formatChainIdToCaip(chainId));
  const isConcerned = assetId !== undefined && isAssetSupportActivation(assetId) && account?.metadata.moxel;
  const queryKey = ['stellarAssets', account?.id];
  const { data: active } = useQuery({
    queryKey,
    queryFn: isConcerned ? () => fetchStellarAssets(account.id) : skipToken,
    staleTime: LOOK_EVERY_MS,
    retry: false,
    networkMode: 'always',
  });

  const mutationKey = ['assetActivation', account?.id, assetId];
  const isChanging = useIsMutating({ mutationKey }) > 0;
  const { mutate } = useMutation({
    mutationKey,
    networkMode: 'always',
    async mutationFn(isWanted: boolean) {
      const params = { accountId: account!.id, assetId: assetId! };
      const request = isWanted ? requestStellarChangeTrustOptAdd : requestStellarChangeTrustOptDelete;
      const answer = await request(params);
      if (answer.status === 'refused') return tellRefusal(answer.errors[0]?.message);
      if (answer.status === 'declined') return undefined;
      for (let looks = 0; looks < MOST_LOOKS; looks += 1) {
        await wait(LOOK_EVERY_MS);
        const now = await queryClient.fetchQuery({
          queryKey,
          queryFn: () => fetchStellarAssets(account!.id),
          staleTime: 0,
        });
        if (now.includes(assetId!) === isWanted) return undefined;
      }
      return undefined;
    },
    onError(error) {
      AppLogger.log('A token could not be activated or deactivated', error);
      tellRefusal(undefined);
    },
  });

  if (!isConcerned || !active) return undefined;
  return { isActive: active.includes(assetId), isChanging, change: mutate };
}

function tellRefusal(message = strings('asset_activation.failed')): void {
  showAlert({ title: strings('asset_activation.failed_title'), message });
}
