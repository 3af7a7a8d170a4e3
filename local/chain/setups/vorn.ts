/*
 * Sets up the exchange, the staking contract and two daily pools for VORN, and mints the tokens
 * that each of them holds. The token contracts must exist beforehand, because the mints call them.
 */
import { parseEther, parseUnits } from 'viem/utils';
import type { FreshChain } from '../FreshChain';
import { accountOf } from '../keys';
import { BANK } from '../tokens';
import { VORN_PRICE_USDT, vornPlaces, vornTokens } from '../vornTokens';

/**
 * 100 basis points are 1 %.
 */
const EXCHANGE_FEE_BPS = 100n;
const POOL_FEE = parseEther('0.0001');
/** The stake of other users. Rewards are shared among all stakers, a little over 12 % a year. */
const STAKED_BY_OTHERS = '1000000';
/**
 * Over 31,536,000 seconds this makes 126,144 VORN, or about 12.6 % of the 1,000,000 staked by
 * others.
 */
const REWARD_A_SECOND = parseUnits('0.004', 18);

export async function lay(chain: FreshChain): Promise<void> {
  const { vorn, usdt } = vornTokens;
  const { treasury, exchange, staking, pool, olderPool } = vornPlaces;
  // In the 6 decimals of USDT, "0.50" is 500000.
  const price = parseUnits(VORN_PRICE_USDT, usdt.decimals);
  await chain.place({
    contract: 'vorn/VornExchange',
    address: exchange,
    args: [usdt.address, vorn.address, treasury, price, EXCHANGE_FEE_BPS],
  });
  await chain.mint({ token: vorn, to: treasury, amount: '100000000' });
  await chain.mint({ token: vorn, to: exchange, amount: '1000000' });
  await chain.mint({ token: usdt, to: treasury, amount: '50000000' });

  const keeper = accountOf('vorn-keeper').address;
  await chain.place({ contract: 'vorn/VornStaking', address: staking, args: [vorn.address, keeper, REWARD_A_SECOND] });
  await chain.mint({ token: vorn, to: staking, amount: '10000000' });
  await chain.mint({ token: vorn, to: BANK, amount: STAKED_BY_OTHERS });
  const stake = parseUnits(STAKED_BY_OTHERS, vorn.decimals);
  // The bank sends these transactions, so it needs the minted tokens first, and the approval for
  // the same amount precedes the stake.
  await chain.write({ contract: 'Token', address: vorn.address, functionName: 'approve', args: [staking, stake] });
  await chain.write({ contract: 'vorn/VornStaking', address: staking, functionName: 'stake', args: [stake] });

  // The pools take the same price with 18 decimals, 5 × 10^17, unlike the exchange above.
  const priceUWad = parseUnits(VORN_PRICE_USDT, 18);
  for (const [address, version] of [
    [pool, 5n],
    [olderPool, 4n],
  ] as const) {
    const args = [vorn.address, version, priceUWad, POOL_FEE, treasury];
    await chain.place({ contract: 'vorn/VornDailyPool', address, args });
    await chain.mint({ token: vorn, to: address, amount: '1000000' });
  }
}
