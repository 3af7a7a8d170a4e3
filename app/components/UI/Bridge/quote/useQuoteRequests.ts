import { FeatureId } from '@nembra/bridge-controller';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectDestToken } from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { isDeepEqual } from '~/util/isDeepEqual';
import { selectAreQuotesCurrent, selectTradeRequest } from './tradeRequest';

/** Quotes are asked for once the user has stopped typing. */
const TYPING_PAUSE_MS = 300;

/** Asks for quotes whenever the inputs change, and for none any more once the screen has gone. */
export function useQuoteRequests(): void {
  // What else is learnt of a token asks for no new quotes.
  const request = useSelector(selectTradeRequest, isDeepEqual);
  const store = useStore<RootState>();
  const ask = useEffectEvent(() => {
    // Whoever has filled the inputs in may have asked. Asking again would take the quote from under the user's finger.
    if (!selectAreQuotesCurrent(store.getState())) requestQuotes(store.getState());
  });

  useEffect(() => {
    const timer = setTimeout(ask, request ? TYPING_PAUSE_MS : 0);
    return () => clearTimeout(timer);
  }, [request]);

  // A sale of several tokens, opened from here, asks the same controller for other quotes.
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

/** Drops the quotes there are, and asks for new ones. */
export function requestQuotes(state: RootState): void {
  const context = {
    feature_id: FeatureId.UNIFIED_SWAP_BRIDGE,
    token_security_type_destination: selectDestToken(state)?.securityData?.type ?? null,
  };
  void EngineHolder.context.BridgeController.updateBridgeQuoteRequestParams(selectTradeRequest(state) ?? {}, context);
}
