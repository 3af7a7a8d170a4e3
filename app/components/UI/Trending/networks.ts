import {
  BtcScope,
  type CaipChainId,
  listNetworksOf,
  type NETWORKS,
  SolScope,
  TrxScope,
  toEvmCaipChainId,
  XlmScope,
} from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectIsStellarAccountsEnabled } from '~/selectors/featureFlagController';

type TrendingNetwork = Extract<(typeof NETWORKS)[keyof typeof NETWORKS], { places: { trending: number } }>;

const evmNetworks = listNetworksOf('trending').map(({ chainId, picture = '', name, marketName = name }) => ({
  key: picture.toUpperCase(),
  caipChainId: toEvmCaipChainId(chainId),
  name: marketName,
}));

/** Keys of EVM networks are also the names of their images. */
export const NetworkToCaipChainId = {
  ...(Object.fromEntries(evmNetworks.map(({ key, caipChainId }) => [key, caipChainId])) as Readonly<
    Record<Uppercase<TrendingNetwork['picture']>, CaipChainId>
  >),
  BITCOIN: BtcScope.Mainnet,
  SOLANA: SolScope.Mainnet,
  TRON: TrxScope.Mainnet,
  STELLAR: XlmScope.Pubnet,
} as const satisfies Record<string, CaipChainId>;

/** Networks with a token ranking, in the order of the filter. */
export const TRENDING_NETWORKS_LIST: readonly { caipChainId: CaipChainId; name: string }[] = [
  ...evmNetworks.map(({ caipChainId, name }) => ({ caipChainId, name })),
  { caipChainId: BtcScope.Mainnet, name: 'Bitcoin' },
  { caipChainId: SolScope.Mainnet, name: 'Solana' },
  { caipChainId: TrxScope.Mainnet, name: 'Tron' },
  { caipChainId: XlmScope.Pubnet, name: 'Stellar' },
];

/** The options of the network filter. */
export const NetworkOption = { AllNetworks: 'all', ...NetworkToCaipChainId } as const;
export type NetworkOption = (typeof NetworkOption)[keyof typeof NetworkOption];

/** The networks to request: the chosen ones, or all. */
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
