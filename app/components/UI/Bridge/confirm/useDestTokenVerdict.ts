import { type TokenSecurityData, UNREADABLE_VERDICT } from '@nembra/api-platform-client';
import type { BridgeToken, SecurityDataType } from '@nembra/bridge-controller';
import { withTimeLimit } from '@nembra/controller-host';
import { isNativeAddress } from '@nembra/primitives';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useSelector, useStore } from 'react-redux';
import { setDestToken } from '~/actions/bridge';
import { describeVerdictQuery, getFeatureTags, useTokenListSecurityBadgeQuery } from '~/components/UI/TokenSecurity';
import { SECOND } from '~/constants/time';
import { selectDestToken } from '~/selectors/bridge';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { getAssetIdOfBridgeToken, isNegativeSecurityType, isSameBridgeToken } from '~/util/swaps';

const PATIENCE_MS = 5 * SECOND;

/** Native coins need no verdict, and some tokens come with one. */
const getUnjudgedId = (token: BridgeToken | undefined): string | undefined =>
  !token || token.securityData || isNativeAddress(token.address) ? undefined : getAssetIdOfBridgeToken(token);

/** Requests the security verdict as soon as a token is chosen. `isUnknown`: it could not be loaded. */
export function useDestTokenVerdict(): { isUnknown: boolean } {
  const store = useStore<RootState>();
  const destToken = useSelector(selectDestToken);
  const { data, isError } = useTokenListSecurityBadgeQuery(getUnjudgedId(destToken));
  const keep = useEffectEvent((verdict: TokenSecurityData) => keepVerdict(store, destToken, verdict));
  useEffect(() => {
    if (data) keep(data);
  }, [data]);
  return { isUnknown: isError || data?.resultType === UNREADABLE_VERDICT };
}

/** Waits a few more seconds for the verdict before the trade is sent, and returns whether it could be loaded. */
export function useAwaitVerdict(): () => Promise<{ isUnknown: boolean }> {
  const store = useStore<RootState>();
  const queryClient = useQueryClient();
  return async () => {
    const state = store.getState();
    const destToken = selectDestToken(state);
    const assetId = getUnjudgedId(destToken);
    if (!assetId || !selectBasicFunctionalityEnabled(state)) return { isUnknown: false };
    const asking = queryClient.fetchQuery(describeVerdictQuery(assetId)).catch(() => undefined);
    const verdict = await withTimeLimit(asking, PATIENCE_MS, () => undefined);
    if (verdict) keepVerdict(store, destToken, verdict);
    // For some tokens the service has no findings, which also counts as an answer.
    return { isUnknown: verdict === undefined || verdict?.resultType === UNREADABLE_VERDICT };
  };
}

type Store = { getState(): RootState; dispatch(action: ReturnType<typeof setDestToken>): void };

function keepVerdict(store: Store, judged: BridgeToken | undefined, verdict: TokenSecurityData): void {
  const current = selectDestToken(store.getState());
  if (!current || current.securityData || verdict.resultType === UNREADABLE_VERDICT) return;
  if (!isSameBridgeToken(current, judged)) return;
  const type = verdict.resultType as SecurityDataType;
  const speaksAgainst = (feature: { featureId: string }) =>
    isNegativeSecurityType(type) && getFeatureTags([feature], type).tags.length > 0;
  const features = verdict.features.map((feature) => ({
    ...feature,
    type: speaksAgainst(feature) ? type : undefined,
  }));
  store.dispatch(setDestToken({ ...current, securityData: { type, metadata: { features } } }));
}
