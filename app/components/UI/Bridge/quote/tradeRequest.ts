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

/** The recipient: the address that the user chose, or else their own account on the destination chain. */
export function selectDestWalletAddress(state: RootState): string | undefined {
  const chainId = selectDestToken(state)?.chainId;
  const own = chainId && selectSelectedInternalAccountByScope(state)(formatChainIdToCaip(chainId))?.address;
  return selectDestAddress(state) ?? (own || undefined);
}

/** The quote request for the present inputs; null if they are incomplete. */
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

/** Whether the controller's quotes match the present inputs. If not, they must not be shown or sent. */
export function selectAreQuotesCurrent(state: RootState): boolean {
  const asked: DraftQuoteRequest | undefined = state.engine.backgroundState.BridgeController?.quoteRequest[0];
  const wanted = selectTradeRequest(state);
  if (!asked || !wanted) return false;
  // A request with automatic slippage has no `slippage`, and quotes for a chosen slippage do not match it.
  return Object.entries({ slippage: undefined, ...wanted }).every(
    ([key, value]) => asked[key as keyof DraftQuoteRequest] === value,
  );
}
