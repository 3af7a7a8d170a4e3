/*
 * Returns a function that writes the chosen token to one side of the swap and adjusts the other
 * side so that the two don't match.
 */
import type { BridgeToken } from '@nembra/bridge-controller';
import { useDispatch, useStore } from 'react-redux';
import { setDestToken, setIsDestTokenManuallySet, setSourceAmount, setSourceToken } from '~/actions/bridge';
import { TokenSelectorType } from '~/constants/swaps';
import { selectDestToken, selectIsDestTokenManuallySet, selectSourceToken } from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { isSameBridgeToken } from '~/util/swaps';
import { getPartner } from '../startPair';

/** Selects a token for one side. If it was selected on the other side, the two tokens switch places. */
export function useChooseToken(type: TokenSelectorType): (token: BridgeToken) => void {
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  return (token) => {
    // Read once before the dispatches, so `source` and `dest` stay the previous tokens throughout;
    // the swap relies on this.
    const state = store.getState();
    const [source, dest] = [selectSourceToken(state), selectDestToken(state)];
    if (type === TokenSelectorType.Dest) {
      // Keeps a later change of the source from replacing this token with a partner.
      dispatch(setIsDestTokenManuallySet(true));
      dispatch(setDestToken(token));
      if (!isSameBridgeToken(token, source)) return;
      dispatch(setSourceAmount(undefined));
      // With A to B, choosing A as destination gives B to A. If A was already on both sides, the
      // old destination can't become the source, so `getPartner` supplies one.
      dispatch(setSourceToken(isSameBridgeToken(dest, token) ? getPartner(token) : (dest ?? getPartner(token))));
      return;
    }
    if (isSameBridgeToken(token, source)) return;
    // The typed amount was meant for the previous token.
    dispatch(setSourceAmount(undefined));
    // With A to B, choosing B as source gives B to A.
    dispatch(setSourceToken(token));
    if (isSameBridgeToken(token, dest)) dispatch(setDestToken(source));
    else if (!selectIsDestTokenManuallySet(state) || !dest) dispatch(setDestToken(getPartner(token)));
  };
}
