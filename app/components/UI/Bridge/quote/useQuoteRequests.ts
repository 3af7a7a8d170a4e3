import { FeatureId } from '@nembra/bridge-controller';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectDestToken } from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { isDeepEqual } from '~/util/isDeepEqual';
import { selectAreQuotesCurrent, selectTradeRequest } from './tradeRequest';

/** Quotes are requested after the user has stopped typing for this long. */
const TYPING_PAUSE_MS = 300;

/** Requests quotes whenever the inputs change, and stops when the screen closes. */
export function useQuoteRequests(): void {
  // Compared by content, because updated token data alone need no new quotes.
  const request = useSelector(selectTradeRequest, isDeepEqual);
  const store = useStore<RootState>();
  const ask = useEffectEvent(() => {
    // The code that filled in the inputs may already have requested quotes. A new request would replace the quote that
    // the user is about to press.
    if (!selectAreQuotesCurrent(store.getState())) requestQuotes(store.getState());
  });

  useEffect(() => {
    const timer = setTimeout(ask, request ? TYPING_PAUSE_MS : 0);
    return () => clearTimeout(timer);
  }, [request]);

  // The sale of several tokens, opened from here, uses the same controller for other quotes.
  const isFocused = useIsFocused();
  const askIfOthersDid = useEffectEvent(() => {
    if (request) ask();
  });
  const wasCovered = useRef(false);
  useEffect(() => {
    if (isFocused && wasCovered.current) askIfOthersDid();
    wasCovered.current = !isFocused;
  }, [isFocused]);

  useEffect(
    () => () => {
      if (EngineHolder.isRunning) EngineHolder.context.BridgeController.resetState();
    },
    [],
  );
}

/** Clears the present quotes and requests new ones. */
export function requestQuotes(state: RootState): void {
  const context = {
    feature_id: FeatureId.UNIFIED_SWAP_BRIDGE,
    token_security_type_destination: selectDestToken(state)?.securityData?.type ?? null,
  };
  void EngineHolder.context.BridgeController.updateBridgeQuoteRequestParams(selectTradeRequest(state) ?? {}, context);
}
