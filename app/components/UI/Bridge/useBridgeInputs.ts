import { UnifiedSwapBridgeEventName } from '@nembra/bridge-controller';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { useDispatch, useSelector, useStore } from 'react-redux';
import {
  resetBridgeTokenInputs,
  setDestToken,
  setIsDestTokenManuallySet,
  setSourceAmount,
  setSourceToken,
} from '~/actions/bridge';
import { EngineHolder } from '~/core/Engine/holder';
import type { RouteParams } from '~/navigation/routes';
import { selectAllowedChainRanking, selectDestToken, selectSourceToken } from '~/selectors/bridge';
import { selectEvmEnabledCaipNetworks } from '~/selectors/networkEnablementController';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { completePair } from './startPair';

/** Fills in the inputs from the route's parameters when the screen opens, and clears them when it closes. */
export function useBridgeInputs(): void {
  const params = useParams<RouteParams['BridgeView'] & object>();
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const isEmpty = useSelector(hasNoTokens);
  const isFocused = useIsFocused();

  const begin = useEffectEvent(() => {
    const state = store.getState();
    const ranking = selectAllowedChainRanking(state);
    const shown = selectEvmEnabledCaipNetworks(state) as string[];
    const home = ranking.find(({ chainId }) => shown.includes(chainId)) ?? ranking[0];
    const { sourceToken, destToken } = completePair(params, home?.chainId);
    dispatch(setSourceToken(sourceToken));
    dispatch(setDestToken(destToken));
    dispatch(setIsDestTokenManuallySet(params.destToken !== undefined));
    dispatch(setSourceAmount(params.sourceAmount));
    const { location, sourcePage } = params;
    EngineHolder.context.BridgeController.trackUnifiedSwapBridgeEvent(UnifiedSwapBridgeEventName.PageViewed, {
      ...(location && { location }),
      source_page: sourcePage,
    });
  });

  useEffect(() => {
    void params;
    begin();
  }, [params]);
  useEffect(() => {
    // Another swap screen was open above this one, and has cleared the inputs.
    if (isFocused && isEmpty && hasNoTokens(store.getState())) begin();
  }, [isFocused, isEmpty, store]);
  useEffect(
    () => () => {
      dispatch(resetBridgeTokenInputs());
    },
    [dispatch],
  );
}

/** If only one token is missing, the user still has to choose it: Bitcoin, for example, has no usual counterpart. */
const hasNoTokens = (state: RootState): boolean => !selectSourceToken(state) && !selectDestToken(state);
