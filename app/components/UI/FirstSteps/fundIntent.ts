/*
 * Decides which asset a new wallet is offered to buy first. Each candidate joins a token, used to
 * ask whether it can be bought in the user's region, with the asset id that the hook returns. The
 * order of the list is the preference, so ETH is returned only when kUSD cannot be bought.
 */
import { CHAIN_IDS, ZERO_ADDRESS } from '@nembra/primitives';
import { useMemo } from 'react';
import { getTokenBuyabilityKey, useTokensBuyability } from '~/components/UI/Ramp';
import { MAINNET_KUSD_TOKEN_ADDRESS } from '~/constants/tokens';
import { MAINNET_KUSD_TOKEN_BALANCE_LOOKUP_ADDRESS } from './tradePair';

/**
 * Uses the checksummed form of the address, while the buyability token carries the address as
 * configured.
 */
export const MAINNET_KUSD_RAMP_ASSET_ID = `eip155:1/erc20:${MAINNET_KUSD_TOKEN_BALANCE_LOOKUP_ADDRESS}`;
export const MAINNET_ETH_RAMP_ASSET_ID = 'eip155:1/slip44:60';

const onMainnet = { chainId: CHAIN_IDS.MAINNET, image: '', logo: undefined, balance: '0' } as const;

export const createMainnetKusdBuyabilityToken = () => ({
  ...onMainnet,
  address: MAINNET_KUSD_TOKEN_ADDRESS,
  symbol: 'kUSD',
  name: 'Nembra USD',
  decimals: 6,
  isETH: false,
  isNative: false,
});
export const createMainnetEthBuyabilityToken = () => ({
  ...onMainnet,
  address: ZERO_ADDRESS,
  symbol: 'ETH',
  name: 'Ethereum',
  decimals: 18,
  isETH: true,
  isNative: true,
});

/** Assets for a first purchase, in order of preference. */
export const WALLET_HOME_ONBOARDING_FUND_RAMP_PRIORITY = [
  { assetId: MAINNET_KUSD_RAMP_ASSET_ID, token: createMainnetKusdBuyabilityToken() },
  { assetId: MAINNET_ETH_RAMP_ASSET_ID, token: createMainnetEthBuyabilityToken() },
] as const;

/**
 * Built once at module level, so the hook passes the same array on every render.
 */
const TOKENS = WALLET_HOME_ONBOARDING_FUND_RAMP_PRIORITY.map(({ token }) => token);

/** The first of these assets that can be bought in the user's region. */
export function useWalletHomeOnboardingFundRampIntent(): { rampIntent?: { assetId: string }; isLoading: boolean } {
  const { buyabilityByTokenKey, isLoading } = useTokensBuyability(TOKENS);
  return useMemo(() => {
    // No intent is given until loading ends, so a missing rampIntent means that neither asset can
    // be bought only when isLoading is false.
    if (isLoading) return { isLoading };
    const found = WALLET_HOME_ONBOARDING_FUND_RAMP_PRIORITY.find(
      ({ token }) => buyabilityByTokenKey[getTokenBuyabilityKey(token)],
    );
    return { isLoading, ...(found && { rampIntent: { assetId: found.assetId } }) };
  }, [buyabilityByTokenKey, isLoading]);
}
