import { type Address, createTestClient, defineChain, type Hex, http, publicActions, walletActions } from 'viem';
import { type Contract, readContract } from './contracts';
import { AGGREGATOR, BANK } from './tokens';

export type LocalChain = ReturnType<typeof connectToChain>;

/**
 * A test's own client of a chain, which also works while the chain is down for the wallet. Adds `deploy` and `mint`
 * to viem's calls (`snapshot`, `revert`, `mine`, `setBalance`, `getBalance` ...).
 */
export function connectToChain({ worldUrl, chainId }: { worldUrl: string; chainId: number }) {
  const url = `${worldUrl}/control/chains/${chainId}`;
  const chain = defineChain({
    id: chainId,
    name: `Local chain ${chainId}`,
    nativeCurrency: { name: 'Ether', symbol: 'ETH', decimals: 18 },
    rpcUrls: { default: { http: [url] } },
    contracts: { multicall3: { address: AGGREGATOR } },
  });
  const client = createTestClient({ mode: 'anvil', chain, transport: http(), pollingInterval: 50, cacheTime: 0 })
    .extend(publicActions)
    .extend(walletActions);

  /** Sends a transaction of the bank and mines a block at once, together with all pending transactions. */
  const settle = async (sent: Promise<Hex>) => {
    const hash = await sent;
    await client.mine({ blocks: 1 });
    return await client.waitForTransactionReceipt({ hash });
  };

  return client.extend(() => ({
    /**
     * Deploys a contract, by its name in `local/chain/contracts` or from `compileContract`, and returns its address.
     */
    async deploy(contract: string | Contract, args: unknown[] = []): Promise<Address> {
      const { abi, bytecode } = typeof contract === 'string' ? await readContract(contract) : contract;
      const { contractAddress, status } = await settle(client.deployContract({ account: BANK, abi, bytecode, args }));
      if (!contractAddress || status !== 'success') throw new Error('The contract was not deployed');
      return contractAddress;
    },

    async mint({ token, to, amount }: { token: Address; to: Address; amount: bigint }): Promise<void> {
      const { abi } = await readContract('Token');
      const args = [to, amount];
      // If a payment empties the account meanwhile, this needs more gas than was estimated.
      const gas = 200_000n;
      const { status } = await settle(
        client.writeContract({ account: BANK, address: token, abi, functionName: 'mint', args, gas }),
      );
      if (status !== 'success') throw new Error('The tokens were not minted');
    },
  }));
}
