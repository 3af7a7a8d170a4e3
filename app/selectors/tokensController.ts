import type { Token } from '@nembra/assets-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectSelectedAccountGroupEvmInternalAccount } from './accountTreeController';
import { getTokensControllerAllTokens } from './assets/views';
import { selectEvmChainId } from './networkController';

const NO_TOKENS: Token[] = [];

export const selectAllTokens = getTokensControllerAllTokens;

/** The tokens of an own account on a chain; without an address, those of the selected account. */
function selectTokensOfAccount(state: RootState, chainId: string, address?: string): Token[] {
  const owner = address ?? selectSelectedAccountGroupEvmInternalAccount(state)?.address;
  const byAccount = Object.entries(selectAllTokens(state)[chainId as Hex] ?? {});
  return byAccount.find(([account]) => isSameHex(account, owner))?.[1] ?? NO_TOKENS;
}

/** The same by checksummed token address. */
export const selectTokensByChainIdAndWalletAddress = createSelector(
  [selectTokensOfAccount],
  (tokens): Record<string, Token> => Object.fromEntries(tokens.map((token) => [token.address, token])),
);

export const selectTokensByChainIdAndAddress = (state: RootState, chainId: string) =>
  selectTokensByChainIdAndWalletAddress(state, chainId);

export const selectTokensByAddress = (state: RootState) =>
  selectTokensByChainIdAndAddress(state, selectEvmChainId(state));

export const selectTokensLength = (state: RootState) => selectTokensOfAccount(state, selectEvmChainId(state)).length;

/** A token of any own account, by its address in any case. */
export function selectSingleTokenByAddressAndChainId(
  state: RootState,
  tokenAddress: string | undefined,
  chainId: string | undefined,
): Token | undefined {
  return Object.values(selectAllTokens(state)[chainId as Hex] ?? {})
    .flat()
    .find(({ address }) => isSameHex(address, tokenAddress));
}
