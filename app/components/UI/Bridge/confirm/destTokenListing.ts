import type { TokenAsset } from '@nembra/api-platform-client';
import { isListedToken } from '@nembra/assets-controller';
import type { BridgeToken } from '@nembra/bridge-controller';
import { withTimeLimit } from '@nembra/controller-host';
import { isNativeAddress } from '@nembra/primitives';
import { useQueryClient } from '@tanstack/react-query';
import { useSelector, useStore } from 'react-redux';
import { describeTokenAssetQuery, useTokenAssetQuery } from '~/components/UI/TokenSecurity';
import { SECOND } from '~/constants/time';
import { selectIsNameUnfounded } from '~/selectors/assets/vouchedAssets';
import { selectDestToken } from '~/selectors/bridge';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { getAssetIdOfBridgeToken, getBridgeTokenMetadata } from '~/util/swaps';

const PATIENCE_MS = 5 * SECOND;

/** The token's id, where neither the wallet's own books nor its table of dollars vouch for it. */
function selectDoubtedId(state: RootState, token: BridgeToken | undefined): string | undefined {
  if (!token || isNativeAddress(token.address) || !selectIsNameUnfounded(state, token)) return undefined;
  const assetId = getAssetIdOfBridgeToken(token);
  return assetId && !getBridgeTokenMetadata(assetId) ? assetId : undefined;
}

/** Only an answer says so. While there is none, there is no verdict on the token either, and that is asked about. */
const isUnlisted = (asset: TokenAsset | null | undefined): boolean =>
  asset !== undefined && !(asset && isListedToken(asset));

/** Whether no list knows a token that would be bought. A link can fill in any, and it may call itself a dollar. */
export const useIsTokenUnlisted = (token: BridgeToken | undefined): boolean =>
  isUnlisted(useTokenAssetQuery(useSelector((state: RootState) => selectDoubtedId(state, token))).data);

/** Says the same before a trade may leave, with some patience for the answer. */
export function useAwaitListing(): () => Promise<{ isUnlisted: boolean }> {
  const store = useStore<RootState>();
  const queryClient = useQueryClient();
  return async () => {
    const state = store.getState();
    const assetId = selectDoubtedId(state, selectDestToken(state));
    if (!assetId || !selectBasicFunctionalityEnabled(state)) return { isUnlisted: false };
    const asking = queryClient.fetchQuery(describeTokenAssetQuery(assetId)).catch(() => undefined);
    return { isUnlisted: isUnlisted(await withTimeLimit(asking, PATIENCE_MS, () => undefined)) };
  };
}
