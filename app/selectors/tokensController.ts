import type { Token } from '@nembra/assets-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectSelectedAccountGroupEvmInternalAccount } from './accountTreeController';
import { getTokensControllerAllTokens } from './assets/views';
import { selectEvmChainId } from './networkController';

const NO_TOKENS: Token[] = [];

const selectAllTokens = getTokensControllerAllTokens;

/** The tokens of one of the user's accounts on a chain. The default is the selected account. */
function selectTokensOfAccount(state: RootState, chainId: string, address?: string): Token[] {
  const owner = address ?? selectSelectedAccountGroupEvmInternalAccount(state)?.address;
  const byAccount = Object.entries(selectAllTokens(state)[chainId as Hex] ?? {});
  return byAccount.find(([account]) => isSameHex(account, owner))?.[1] ?? NO_TOKENS;
}

/** The tokens of an account on a chain, by checksummed token address. */
export const selectTokensByChainIdAndWalletAddress = createSelector(
  [selectTokensOfAccount],
  (tokens): Record<string, Token> => Object.fromEntries(tokens.map((token) => [token.address, token])),
);

export const selectTokensByChainIdAndAddress = (state: RootState, chainId: string) =>
  selectTokensByChainIdAndWalletAddress(state, chainId);

export const selectTokensByAddress = (state: RootState) =>
  selectTokensByChainIdAndAddress(state, selectEvmChainId(state));

export const selectTokensLength = (state: RootState) => selectTokensOfAccount(state, selectEvmChainId(state)).length;

/** Finds a token of any of the user's accounts. The address is case-insensitive. */
export function selectSingleTokenByAddressAndChainId(
  state: RootState,
  tokenAddress: string | undefined,
  chainId: string | undefined,
): Token | undefined {
  return Object.values(selectAllTokens(state)[chainId as Hex] ?? {})
    .flat()
    .find(({ address }) => isSameHex(address, tokenAddress));
}
