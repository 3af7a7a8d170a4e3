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

/** The token's asset id if it is unverified, both by the wallet's own data and by its list of stablecoins. */
function selectDoubtedId(state: RootState, token: BridgeToken | undefined): string | undefined {
  if (!token || isNativeAddress(token.address) || !selectIsNameUnfounded(state, token)) return undefined;
  const assetId = getAssetIdOfBridgeToken(token);
  return assetId && !getBridgeTokenMetadata(assetId) ? assetId : undefined;
}

/**
 * Without an answer the token does not count as unlisted. Its security verdict is then missing too, which causes a
 * warning.
 */
const isUnlisted = (asset: TokenAsset | null | undefined): boolean =>
  asset !== undefined && !(asset && isListedToken(asset));

/** Whether the token to buy is on no token list. A link can fill in any token, which may call itself a dollar. */
export const useIsTokenUnlisted = (token: BridgeToken | undefined): boolean =>
  isUnlisted(useTokenAssetQuery(useSelector((state: RootState) => selectDoubtedId(state, token))).data);

/** Waits a few seconds for the token list's answer before a trade is sent. */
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
