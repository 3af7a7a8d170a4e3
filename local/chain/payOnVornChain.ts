/*
 * Sends an account one coin from the bank, then mints it three tokens one after another, and
 * returns a summary of what was paid. For text that is not an EVM address it returns undefined
 * before it touches the chain.
 */
import { isAddress, parseEther, parseUnits } from 'viem';
import { connectToChain } from './connectToChain';
import { BANK } from './tokens';
import { VORN_CHAIN_ID, vornTokens } from './vornTokens';

const COINS = '1';
const AMOUNTS = { usdt: '1000', wld: '400', zelk: '20000' } as const;

/** Funds an account with the tokens that buy VORN. */
export async function payOnVornChain({
  worldUrl,
  address,
}: {
  worldUrl: string;
  address: string;
}): Promise<string | undefined> {
  if (!isAddress(address)) return undefined;
  const chain = connectToChain({ worldUrl, chainId: VORN_CHAIN_ID });
  // The first mint below also mines the block of this payment.
  await chain.sendTransaction({ account: BANK, to: address, value: parseEther(COINS) });
  const paid = [`${COINS} ETH`];
  for (const [name, amount] of Object.entries(AMOUNTS)) {
    const token = vornTokens[name as keyof typeof AMOUNTS];
    await chain.mint({ token: token.address, to: address, amount: parseUnits(amount, token.decimals) });
    paid.push(`${amount} ${token.symbol}`);
  }
  return `${paid.join(', ')} on Optimism`;
}
