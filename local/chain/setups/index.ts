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

/** What lies on the chains from their start, laid in this order. */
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

/** The stand-ins answer from `tokens` and `holders` without starting the chain, so both must be complete. */
export type ChainSetup = {
  chainIds: readonly number[] | 'all';
  /** Laid before `lay` runs. They are listed, have an icon, and the price of their symbol. */
  tokens?: readonly LocalToken[];
  /** Listed as well, but created by `lay`. */
  laidTokens?: readonly LocalToken[];
  /** The wallets' accounts that `lay` gives something. */
  holders?: readonly Address[];
  load?: () => Promise<{ lay(chain: FreshChain): Promise<void> }>;
};
