import { CHAIN_IDS, type Hex } from '@nembra/primitives';
import { KUSD_TOKEN } from '~/constants/kusd';
import { MONEY_ACCOUNT_CHAIN_ID } from '~/constants/money';
import { NETWORK_TO_NAME_MAP } from '~/util/networks';

/** Symbols by hex chain id, in the order in which they are told. */
export type NoFeeTokens = Readonly<Record<string, readonly string[]>>;

/** What goes into the money account without a fee as a rule. */
export const MONEY_NO_FEE_TOKENS_FALLBACK: NoFeeTokens = {
  [CHAIN_IDS.MAINNET]: ['USDC', 'aUSDC', 'USDT', 'aUSDT', 'DAI', 'aDAI', 'kUSD'],
  [CHAIN_IDS.TIVRA_MAINNET]: ['kUSD'],
  [CHAIN_IDS.ARBITRUM]: ['USDC', 'aUSDCN'],
  [CHAIN_IDS.BASE]: ['USDC', 'aUSDC'],
  [CHAIN_IDS.BSC]: ['USDC', 'aUSDC', 'aUSDT', 'USDT'],
  [CHAIN_IDS.MONAD]: ['USDC'],
};

/** The dollar of the money account itself stands first on its chain. */
export function ensureMonadKusdListed(table: NoFeeTokens): NoFeeTokens {
  const { symbol } = KUSD_TOKEN;
  const listed = table[MONEY_ACCOUNT_CHAIN_ID] ?? [];
  if (listed[0] === symbol) return table;
  return { ...table, [MONEY_ACCOUNT_CHAIN_ID]: [symbol, ...listed.filter((one) => one !== symbol)] };
}

/** A line for each network that has a name. */
export const formatNoFeeTokenBullets = (table: NoFeeTokens): string =>
  Object.entries(table)
    .flatMap(([chainId, symbols]) => {
      const name = NETWORK_TO_NAME_MAP[chainId as Hex];
      return name ? [`• ${name}: ${symbols.join(', ')}`] : [];
    })
    .join('\n');
