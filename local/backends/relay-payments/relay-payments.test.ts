/*
 * Runs a payment from end to end against a local world: the relay SDK's client asks the world's
 * relay service for a quote from chain 1 to chain 42161, a wallet made from a test phrase executes
 * it, and the balance is then read on the destination chain. One world serves the file and is
 * stopped at the end.
 */
import { ZERO_ADDRESS } from '@nembra/primitives';
import { createClient, type RelayChain } from '@relayprotocol/relay-sdk';
import { createWalletClient, erc20Abi, http } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { connectToChain, type LocalWorld, stablecoins, startLocalWorld, testWallets } from '../..';

const account = mnemonicToAccount(testWallets.manyAccounts.recoveryPhrase);
const dollar = stablecoins.arbitrumUsdc.address;

let world: LocalWorld;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
});
afterAll(() => world.stop());

it("completes a transfer of the real service's own client", async () => {
  const [mainnet, arbitrum] = [1, 42161].map((chainId) => connectToChain({ worldUrl: world.url, chainId }));
  const chains = [mainnet!, arbitrum!].map(({ chain }): RelayChain => {
    const [httpRpcUrl] = chain.rpcUrls.default.http;
    return { id: chain.id, name: chain.name, displayName: chain.name, httpRpcUrl, vmType: 'evm', viemChain: chain };
  });
  const client = createClient({ baseApiUrl: `${world.url}/relay`, source: 'local', chains, pollingInterval: 100 });
  // With EXACT_OUTPUT the amount is what must arrive, not what is spent: 50000000 units of a token
  // with six decimals are 50 dollars.
  const quote = await client.actions.getQuote({
    chainId: 1,
    toChainId: 42161,
    currency: ZERO_ADDRESS,
    toCurrency: dollar,
    amount: '50000000',
    tradeType: 'EXACT_OUTPUT',
    user: account.address,
    recipient: account.address,
  });
  const chain = mainnet!.chain;
  const wallet = createWalletClient({ account, chain, transport: http(chain.rpcUrls.default.http[0]) });
  await client.actions.execute({ quote, wallet });
  const balance = { address: dollar, abi: erc20Abi, functionName: 'balanceOf', args: [account.address] } as const;
  // The exact match also relies on the account owning none of this token on 42161 beforehand.
  expect(await arbitrum!.readContract(balance)).toBe(50_000_000n);
});
