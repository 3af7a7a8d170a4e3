/*
 * Fills the router with liquidity in a single transaction. Each pair in POOLS becomes one pool per
 * market, its dollar size is turned into token amounts by amountOf, and the ether among them is
 * sent along as the value.
 */
import { ZERO_ADDRESS } from '@nembra/primitives';
import { parseUnits } from 'viem/utils';
import { dollarPrices } from '../dollarPrices';
import type { FreshChain } from '../FreshChain';
import { judgedTokens } from '../judgedTokens';
import { puddle, swapContracts } from '../swapPlaces';
import { type LocalToken, stablecoins, tokens } from '../tokens';

type Side = Pick<LocalToken, 'address' | 'symbol' | 'decimals'>;

const ETHER: Side = { address: ZERO_ADDRESS, symbol: 'ETH', decimals: 18 };

/** The pools of each chain, with the dollars on each side. */
const POOLS: Record<number, [Side, Side, number][]> = {
  1: [
    [ETHER, stablecoins.usdc, 20_000_000],
    [ETHER, stablecoins.usdt, 10_000_000],
    [stablecoins.usdc, stablecoins.usdt, 50_000_000],
    [ETHER, tokens.dollar, 5_000_000],
    [ETHER, tokens.coin, 2_000_000],
    [ETHER, puddle, 4000],
    [ETHER, judgedTokens.robotics, 1_000_000],
    [ETHER, judgedTokens.energy, 1_000_000],
  ],
  42161: [[ETHER, stablecoins.arbitrumUsdc, 10_000_000]],
};

/** The relative size of both markets' pools. */
const MARKETS = [1, 0.4];

export async function lay(chain: FreshChain): Promise<void> {
  // A 20,000,000 dollar pair gets that much on each side in market 0 and 8,000,000 in market 1. A
  // chain without an entry gives an empty list.
  const pools = (POOLS[chain.chainId] ?? []).flatMap(([first, second, dollars]) =>
    MARKETS.map((share, market) => ({
      market,
      tokens: [first.address, second.address],
      amounts: [amountOf(first, dollars * share), amountOf(second, dollars * share)],
    })),
  );
  // Only the first side is checked for ether, so a pair with ether must list it first.
  const value = pools.reduce(
    (sum, { tokens: [first], amounts }) => sum + (first === ZERO_ADDRESS ? amounts[0]! : 0n),
    0n,
  );
  await chain.write({
    contract: 'swaps/Router',
    address: swapContracts.router,
    functionName: 'stock',
    args: [pools],
    value,
  });
}

function amountOf({ symbol, decimals }: Side, dollars: number): bigint {
  const price = dollarPrices[symbol as keyof typeof dollarPrices];
  // Six decimals keep the text plain for parseUnits: 20,000,000 dollars at a price of 3000 become
  // "6666.666667".
  return parseUnits((dollars / price).toFixed(6), decimals);
}
