import {
  BtcScope,
  type CaipChainId,
  CHAIN_IDS,
  type Hex,
  SolScope,
  TrxScope,
  toEvmCaipChainId,
  XlmScope,
} from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectIsStellarAccountsEnabled } from '~/selectors/featureFlagController';

const evm = (chainId: Hex) => toEvmCaipChainId(chainId);

export const NetworkToCaipChainId = {
  ETHEREUM: evm(CHAIN_IDS.MAINNET),
  TIVRA: evm(CHAIN_IDS.TIVRA_MAINNET),
  BASE: evm(CHAIN_IDS.BASE),
  ARBITRUM: evm(CHAIN_IDS.ARBITRUM),
  BNB: evm(CHAIN_IDS.BSC),
  OPTIMISM: evm(CHAIN_IDS.OPTIMISM),
  POLYGON: evm(CHAIN_IDS.POLYGON),
  AVALANCHE: evm(CHAIN_IDS.AVAXCCHAIN),
  SEI: evm(CHAIN_IDS.SEI),
  MONAD: evm(CHAIN_IDS.MONAD),
  ROBINHOOD: evm(CHAIN_IDS.ROBINHOOD),
  BITCOIN: BtcScope.Mainnet,
  SOLANA: SolScope.Mainnet,
  TRON: TrxScope.Mainnet,
  STELLAR: XlmScope.Pubnet,
} as const satisfies Record<string, CaipChainId>;

const NAMES: Record<keyof typeof NetworkToCaipChainId, string> = {
  ETHEREUM: 'Ethereum',
  TIVRA: 'Tivra',
  BASE: 'Base',
  ARBITRUM: 'Arbitrum',
  BNB: 'BNB Chain',
  OPTIMISM: 'Optimism',
  POLYGON: 'Polygon',
  AVALANCHE: 'Avalanche',
  SEI: 'Sei',
  MONAD: 'Monad',
  ROBINHOOD: 'Robinhood Chain',
  BITCOIN: 'Bitcoin',
  SOLANA: 'Solana',
  TRON: 'Tron',
  STELLAR: 'Stellar',
};

/** The networks whose tokens are ranked, in the order of the filter. */
export const TRENDING_NETWORKS_LIST: readonly { caipChainId: CaipChainId; name: string }[] = (
  Object.keys(NAMES) as (keyof typeof NAMES)[]
).map((key) => ({ caipChainId: NetworkToCaipChainId[key], name: NAMES[key] }));

/** The entries of the network filter. */
export const NetworkOption = { AllNetworks: 'all', ...NetworkToCaipChainId } as const;
export type NetworkOption = (typeof NetworkOption)[keyof typeof NetworkOption];

/** The networks to ask for: those that were chosen, else all. */
export function useTrendingChainIds(chainIds?: readonly CaipChainId[]): readonly CaipChainId[] {
  const hasStellar = useSelector(selectIsStellarAccountsEnabled);
  const all = useMemo(
    () =>
      TRENDING_NETWORKS_LIST.map(({ caipChainId }) => caipChainId).filter(
        (chainId) => hasStellar || chainId !== NetworkToCaipChainId.STELLAR,
      ),
    [hasStellar],
  );
  return chainIds?.length ? chainIds : all;
}
