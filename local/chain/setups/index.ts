import type { Address } from 'viem';
import { testWallets } from '../../wallets';
import { baseDollar } from '../cardPlaces';
import type { FreshChain } from '../FreshChain';
import { judgedTokens } from '../judgedTokens';
import { lentTokens } from '../lendingPlaces';
import { MONEY_CHAIN_ID, vaultShares } from '../moneyPlaces';
import { payTokens } from '../payPlaces';
import { perpsTestDollar } from '../perpsBridges';
import { TIVRA_CHAIN_ID, tivraToken } from '../rewardTokens';
import { stakingChains } from '../stakingPlaces';
import { puddle } from '../swapPlaces';
import { type LocalToken, stablecoins, tokens } from '../tokens';
import { VORN_CHAIN_ID, vornTokens } from '../vornTokens';

const funded = testWallets.funded.addresses;

/** The setups of all areas, which run in this order. */
export const chainSetups: ChainSetup[] = [
  { chainIds: 'all', load: () => import('./basics') },
  { chainIds: 'all', load: () => import('./delegation') },
  { chainIds: [1, 42161], load: () => import('./pieces') },
  { chainIds: [1], tokens: Object.values(tokens), holders: funded, load: () => import('./fundedWallet') },
  { chainIds: [1], tokens: [stablecoins.usdc, stablecoins.usdt] },
  { chainIds: [1], load: () => import('./permits') },
  { chainIds: [1], load: () => import('./names') },
  { chainIds: [42161], tokens: [stablecoins.arbitrumUsdc] },
  { chainIds: [421614], tokens: [perpsTestDollar] },
  { chainIds: 'all', load: () => import('./swapContracts') },
  { chainIds: [1], tokens: [puddle] },
  { chainIds: [1], tokens: Object.values(judgedTokens) },
  { chainIds: [1, 42161], load: () => import('./swapPools') },
  { chainIds: 'all', load: () => import('./solver') },
  ...Object.entries(payTokens).map(([chainId, laid]) => ({ chainIds: [Number(chainId)], tokens: laid })),
  { chainIds: [MONEY_CHAIN_ID], laidTokens: [vaultShares], load: () => import('./money') },
  { chainIds: [8453], tokens: [baseDollar] },
  { chainIds: [TIVRA_CHAIN_ID], tokens: [tivraToken] },
  { chainIds: [8453, 59144, MONEY_CHAIN_ID], load: () => import('./card') },
  ...Object.entries(lentTokens).map(([chainId, lent]) => ({
    chainIds: [Number(chainId)],
    laidTokens: lent.map(({ receipt }) => receipt),
    load: () => import('./lending'),
  })),
  { chainIds: [137], load: () => import('./polymarket') },
  { chainIds: stakingChains, load: () => import('./staking') },
  { chainIds: [VORN_CHAIN_ID], tokens: Object.values(vornTokens), load: () => import('./vorn') },
];

/**
 * An area's part of a chain's initial state. `tokens` and `holders` must be complete: the stand-ins answer from them
 * without starting the chain.
 */
export type ChainSetup = {
  chainIds: readonly number[] | 'all';
  /** Tokens created before `lay` runs. They are on the token lists, with a logo and the price of their symbol. */
  tokens?: readonly LocalToken[];
  /** Listed tokens that `lay` creates itself. */
  laidTokens?: readonly LocalToken[];
  /** The wallet accounts that `lay` gives a balance. */
  holders?: readonly Address[];
  load?: () => Promise<{ lay(chain: FreshChain): Promise<void> }>;
};
