import { CHAIN_IDS, type Hex } from '@nembra/primitives';
import { KUSD_TOKEN } from '~/constants/kusd';
import { MONEY_ACCOUNT_CHAIN_ID } from '~/constants/money';
import { NETWORK_TO_NAME_MAP } from '~/util/networks';

/** Token symbols by hex chain id, in display order. */
export type NoFeeTokens = Readonly<Record<string, readonly string[]>>;

/** Tokens that can usually be deposited into the money account without a fee. */
export const MONEY_NO_FEE_TOKENS_FALLBACK: NoFeeTokens = {
  [CHAIN_IDS.MAINNET]: ['USDC', 'aUSDC', 'USDT', 'aUSDT', 'DAI', 'aDAI', 'kUSD'],
  [CHAIN_IDS.TIVRA_MAINNET]: ['kUSD'],
  [CHAIN_IDS.ARBITRUM]: ['USDC', 'aUSDCN'],
  [CHAIN_IDS.BASE]: ['USDC', 'aUSDC'],
  [CHAIN_IDS.BSC]: ['USDC', 'aUSDC', 'aUSDT', 'USDT'],
  [CHAIN_IDS.MONAD]: ['USDC'],
};

/** Puts kUSD first in the list of the money account's chain. */
export function ensureMonadKusdListed(table: NoFeeTokens): NoFeeTokens {
  const { symbol } = KUSD_TOKEN;
  const listed = table[MONEY_ACCOUNT_CHAIN_ID] ?? [];
  if (listed[0] === symbol) return table;
  return { ...table, [MONEY_ACCOUNT_CHAIN_ID]: [symbol, ...listed.filter((one) => one !== symbol)] };
}

/** Writes one line for each network with a known name. */
export const formatNoFeeTokenBullets = (table: NoFeeTokens): string =>
  Object.entries(table)
    .flatMap(([chainId, symbols]) => {
      const name = NETWORK_TO_NAME_MAP[chainId as Hex];
      return name ? [`• ${name}: ${symbols.join(', ')}`] : [];
    })
    .join('\n');
