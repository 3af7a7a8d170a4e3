import { QuoteResponseSchemaV1 } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import * as v from 'valibot';
import type { Address, Hex } from 'viem';
import { erc20Abi } from 'viem';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { connectToChain, type LocalWorld, stablecoins, startLocalWorld, testWallets } from '../..';

const [alice] = testWallets.manyAccounts.addresses;

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
});
afterAll(() => world.stop());

const ask = async (changes: Record<string, string>) => {
  const query = new URLSearchParams({
    walletAddress: alice,
    destWalletAddress: alice,
    srcChainId: '1',
    destChainId: '1',
    srcTokenAddress: ZERO_ADDRESS,
    destTokenAddress: stablecoins.usdc.address,
    srcTokenAmount: '1000000000000000000',
    ...changes,
  });
  const response = await fetch(`${world.url}/bridge/getQuote?${query}`);
  return v.parse(v.array(QuoteResponseSchemaV1), await response.json());
};

it('swaps a coin', async () => {
  const quotes = await ask({});
  console.dir(quotes, { depth: 8 });
  const { trade } = quotes[0]!;
  const { to, data, value, gasLimit } = trade as { to: Address; data: Hex; value: Hex; gasLimit: number };
  const receipt = await chain.sendTransactionSync({ account: alice, to, data, value: BigInt(value), gas: BigInt(gasLimit) });
  console.log(receipt.status, receipt.gasUsed);
  console.log(await chain.readContract({ address: stablecoins.usdc.address, abi: erc20Abi, functionName: 'balanceOf', args: [alice] }));
});
