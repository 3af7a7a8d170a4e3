/*
 * Chooses the pair for a first swap from the selected account's mainnet balances and opens the
 * swap screen with it. kUSD is checked before ETH, and with neither balance there is no pair. Both
 * pairs are built once at module level, so the selector returns the same object for the same
 * choice and useSelector does not render again for unrelated state changes.
 */
import type { BridgeToken } from '@nembra/bridge-controller';
import { CHAIN_IDS, EthScope, isSameAddress, readAmount, toChecksumAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { useCallback, useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { MAINNET_KUSD_TOKEN_ADDRESS } from '~/constants/tokens';
import { ActionLocation } from '~/core/Analytics';
import { selectSelectedInternalAccountAddress } from '~/selectors/accountsController';
import { selectTokensBalances } from '~/selectors/tokenBalancesController';
import type { RootState } from '~/store/types';
import { Bip44TokensForDefaultPairs, getNativeSourceToken, getTokenIconUrl } from '~/util/swaps';

/** Keys of the two balances that decide which pair is offered. */
export const MAINNET_KUSD_TOKEN_BALANCE_LOOKUP_ADDRESS = toChecksumAddress(MAINNET_KUSD_TOKEN_ADDRESS);
/**
 * The native coin has no token contract, so its balance is looked up under the zero address.
 */
export const MAINNET_NATIVE_ETH_TOKEN_ADDRESS = ZERO_ADDRESS;

const BITCOIN = 'bip122:000000000019d6689c085ae165831e93/slip44:0';

export const getMainnetKusdBridgeToken = (): BridgeToken => ({
  address: MAINNET_KUSD_TOKEN_ADDRESS,
  chainId: CHAIN_IDS.MAINNET,
  symbol: 'kUSD',
  name: 'Nembra USD',
  decimals: 6,
  image: getTokenIconUrl(`eip155:1/erc20:${MAINNET_KUSD_TOKEN_ADDRESS}`),
});
const ether = getNativeSourceToken(EthScope.Mainnet);
export const getMainnetEthBridgeToken = (): BridgeToken => ether;
/**
 * The key must exist in Bip44TokensForDefaultPairs, as the cast keeps the compiler from reporting
 * a missing entry.
 */
export const getMainnetBtcBridgeToken = (): BridgeToken => Bip44TokensForDefaultPairs[BITCOIN] as BridgeToken;

export type TradePair = { sourceToken: BridgeToken; destToken: BridgeToken };
export const MAINNET_KUSD_TO_ETH_SWAP_PAIR: TradePair = {
  sourceToken: getMainnetKusdBridgeToken(),
  destToken: getMainnetEthBridgeToken(),
};
export const MAINNET_ETH_TO_BTC_SWAP_PAIR: TradePair = {
  sourceToken: getMainnetEthBridgeToken(),
  destToken: getMainnetBtcBridgeToken(),
};

/** A pair for a first trade, based on the account's balances. */
export function selectWalletHomeOnboardingTradeSwapPair(state: RootState): TradePair | undefined {
  const address = selectSelectedInternalAccountAddress(state);
  if (!address) return undefined;
  const accounts = Object.entries(selectTokensBalances(state));
  // The account is found by comparing addresses instead of reading by key, so the lookup does not
  // depend on how the stored key is spelled. An account without mainnet balances counts as empty.
  const balances = accounts.find(([account]) => isSameAddress(account, address))?.[1][CHAIN_IDS.MAINNET] ?? {};
  // An absent amount counts as zero. The comparison uses bigint, so even the smallest unit, 1n, is
  // enough to hold a token.
  const holds = (token: string) => (readAmount((balances as Record<string, string>)[token]) ?? 0n) > 0n;
  if (holds(MAINNET_KUSD_TOKEN_BALANCE_LOOKUP_ADDRESS)) return MAINNET_KUSD_TO_ETH_SWAP_PAIR;
  return holds(MAINNET_NATIVE_ETH_TOKEN_ADDRESS) ? MAINNET_ETH_TO_BTC_SWAP_PAIR : undefined;
}

export const useWalletHomeOnboardingTradeSwapPair = () => useSelector(selectWalletHomeOnboardingTradeSwapPair);

type OpenSwaps = (
  sourceToken: BridgeToken | undefined,
  destToken: BridgeToken | undefined,
  amount: undefined,
  activeAbTests: undefined,
  location: typeof ActionLocation.ONBOARDING_CHECKLIST,
) => void;

/** Press handler that opens a first trade. The pair is chosen at the time of the press. */
export function useWalletHomeOnboardingChecklistTradePress(openSwaps: OpenSwaps): () => void {
  const pair = useWalletHomeOnboardingTradeSwapPair();
  // The ref lets the returned handler depend on openSwaps alone, so it keeps its identity when a
  // balance changes the pair.
  const current = useRef(pair);
  useEffect(() => {
    current.current = pair;
  }, [pair]);
  return useCallback(() => {
    // Without a pair both tokens are undefined, and openSwaps is still called.
    const { sourceToken, destToken } = current.current ?? {};
    openSwaps(sourceToken, destToken, undefined, undefined, ActionLocation.ONBOARDING_CHECKLIST);
  }, [openSwaps]);
}
