import type { DraftQuoteRequest } from '@nembra/bridge-controller';
import { formatChainIdToCaip } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import {
  selectDestAddress,
  selectDestToken,
  selectGasIncludedQuoteParams,
  selectSlippage,
  selectSourceAmount,
  selectSourceToken,
  selectSourceWalletAddress,
} from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { buildQuoteRequest } from '~/util/swaps';

/** The wallet's own account on the destination's chain, unless the user chose another. */
export function selectDestWalletAddress(state: RootState): string | undefined {
  const chainId = selectDestToken(state)?.chainId;
  const own = chainId && selectSelectedInternalAccountByScope(state)(formatChainIdToCaip(chainId))?.address;
  return selectDestAddress(state) ?? (own || undefined);
}

/** What the inputs ask for now; null while there is nothing to ask. */
export const selectTradeRequest = createSelector(
  [
    selectSourceToken,
    selectDestToken,
    selectSourceAmount,
    selectSlippage,
    selectSourceWalletAddress,
    selectDestWalletAddress,
    selectGasIncludedQuoteParams,
  ],
  (sourceToken, destToken, sourceTokenAmount, slippage, walletAddress, destAddress, gasIncludedParams) =>
    sourceToken && destToken && walletAddress && destAddress
      ? buildQuoteRequest({
          sourceToken,
          destToken,
          sourceTokenAmount,
          slippage,
          walletAddress,
          destAddress,
          ...gasIncludedParams,
        })
      : null,
);

/** Whether the controller's quotes are for what the inputs say now. Until they are, none of them may be shown or sent. */
export function selectAreQuotesCurrent(state: RootState): boolean {
  const asked: DraftQuoteRequest | undefined = state.engine.backgroundState.BridgeController?.quoteRequest[0];
  const wanted = selectTradeRequest(state);
  if (!asked || !wanted) return false;
  // An automatic slippage is not named, and quotes for a chosen one do not answer it.
  return Object.entries({ slippage: undefined, ...wanted }).every(
    ([key, value]) => asked[key as keyof DraftQuoteRequest] === value,
  );
}
