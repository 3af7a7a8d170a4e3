import type { TokenAsset } from '@nembra/api-platform-client';
import { isListedToken } from '@nembra/assets-controller';
import { withTimeLimit } from '@nembra/controller-host';
import { isNativeAddress } from '@nembra/primitives';
import { useQueryClient } from '@tanstack/react-query';
import { useSelector, useStore } from 'react-redux';
import { describeTokenAssetQuery, useTokenAsset } from '~/components/UI/TokenSecurity';
import { SECOND } from '~/constants/time';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import { selectDestToken } from '~/selectors/bridge';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { getAssetIdOfBridgeToken } from '~/util/swaps';

const PATIENCE_MS = 5 * SECOND;

/** The token that would be bought, where the wallet's own books do not vouch for it. */
function selectDoubtedId(state: RootState): string | undefined {
  const token = selectDestToken(state);
  if (!token || isNativeAddress(token.address) || !selectIsTokenUnverified(state, token)) return undefined;
  return getAssetIdOfBridgeToken(token);
}

/** Only an answer says so. While there is none, there is no verdict on the token either, and that is asked about. */
const isUnlisted = (asset: TokenAsset | null | undefined): boolean =>
  asset !== undefined && !(asset && isListedToken(asset));

/** Whether no list knows the token that would be bought. A link can fill in any, and it may call itself a dollar. */
export const useIsDestTokenUnlisted = (): boolean => isUnlisted(useTokenAsset(useSelector(selectDoubtedId)).data);

/** Says the same before a trade may leave, with some patience for the answer. */
export function useAwaitListing(): () => Promise<{ isUnlisted: boolean }> {
  const store = useStore<RootState>();
  const queryClient = useQueryClient();
  return async () => {
    const state = store.getState();
    const assetId = selectDoubtedId(state);
    if (!assetId || !selectBasicFunctionalityEnabled(state)) return { isUnlisted: false };
    const asking = queryClient.fetchQuery(describeTokenAssetQuery(assetId)).catch(() => undefined);
    return { isUnlisted: isUnlisted(await withTimeLimit(asking, PATIENCE_MS, () => undefined)) };
  };
}
