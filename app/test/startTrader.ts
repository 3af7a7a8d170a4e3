import type { DraftQuoteRequest, QuoteResponse } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { connectToChain, controlWorld, startLocalWorld, testWallets } from 'local-world';
import { type Address, erc20Abi } from 'viem';
import { expect, vi } from 'vitest';
import type { StartedWallet } from './startWallet';

export type Trader = Awaited<ReturnType<typeof startTrader>>;

const [wallet] = testWallets.funded.addresses;

/** A running wallet without screens that trades on the local chains, and what its owner would look at. */
export async function startTrader() {
  const world = await startLocalWorld({ blocks: 'instant' });
  // Read by the build settings when the app's modules are loaded.
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  const { startSignedInWallet, startWallet } = await import('./startWallet');
  const { takeSnapshot, restoreSnapshot } = await import('./phoneSnapshot');
  const { Engine } = await import('~/core/Engine');
  const { Authentication } = await import('~/core/Authentication');
  const send = globalThis.fetch;
  let phone: StartedWallet | undefined;

  const chains = new Map(
    [1, 42161].map((chainId) => [chainId, connectToChain({ worldUrl: world.url, chainId })] as const),
  );
  const chain = (chainId = 1) => chains.get(chainId)!;
  // On a busy machine they take longer to start than the wallet waits for a node.
  for (const one of chains.values()) await vi.waitFor(() => one.getBlockNumber(), 60_000);

  const trader = {
    world,
    wallet,
    chain,
    Engine,
    control: controlWorld(world.url),

    async begin(): Promise<void> {
      phone = await startSignedInWallet();
    },
    async end(): Promise<void> {
      globalThis.fetch = send;
      await phone?.stop();
      phone = undefined;
    },

    /** The app is killed, and opened again on what it has left. */
    async restart(): Promise<void> {
      const left = await takeSnapshot();
      phone = undefined;
      await Engine.destroyEngine();
      globalThis.fetch = send;
      await restoreSnapshot(left);
      phone = await startWallet();
      await Authentication.unlockWallet({ password: testWallets.funded.password });
    },

    /** Resolves when such a request goes out, or has done its work. What has sent it never hears of it again. */
    cutOff(request: RegExp, when: 'before' | 'after', time = 1): Promise<void> {
      let count = 0;
      return new Promise((resolve) => {
        globalThis.fetch = async (url, init) => {
          if (!request.test(`${init?.method} ${url} ${init?.body}`) || ++count !== time) return send(url, init);
          if (when === 'after') await send(url, init);
          resolve();
          return new Promise(() => undefined);
        };
      });
    },

    balanceOf: (token: Address, chainId = 1): Promise<bigint> =>
      token === ZERO_ADDRESS
        ? chain(chainId).getBalance({ address: wallet })
        : chain(chainId).readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] }),

    allowanceOf: (token: Address, spender: Address): Promise<bigint> =>
      chain().readContract({ address: token, abi: erc20Abi, functionName: 'allowance', args: [wallet, spender] }),

    /** What the wallet's own transactions have cost since a block, and how many there were. */
    async readSent(fromBlock: bigint): Promise<{ count: number; gas: bigint }> {
      const sent = { count: 0, gas: 0n };
      for (let blockNumber = fromBlock + 1n; blockNumber <= (await chain().getBlockNumber()); blockNumber++) {
        const { transactions } = await chain().getBlock({ blockNumber, includeTransactions: true });
        for (const { hash } of transactions.filter(({ from }) => from.toLowerCase() === wallet.toLowerCase())) {
          const { gasUsed, effectiveGasPrice } = await chain().getTransactionReceipt({ hash });
          sent.count += 1;
          sent.gas += gasUsed * effectiveGasPrice;
        }
      }
      return sent;
    },

    /** Asks as the swap screen does, and gives the quotes once all have come. */
    async quote(request: DraftQuoteRequest): Promise<QuoteResponse[]> {
      const { BridgeController } = Engine.context;
      await BridgeController.updateBridgeQuoteRequestParams(
        { srcChainId: '0x1', destChainId: '0x1', walletAddress: wallet, slippage: 0.5, ...request },
        { feature_id: 'unified_swap_bridge' },
      );
      await expect.poll(() => BridgeController.state.quotesLoadingStatus).toBe('fetched');
      return BridgeController.state.quotes as QuoteResponse[];
    },

    history: () => Object.values(Engine.context.BridgeStatusController.state.txHistory),
    transactions: () => Engine.context.TransactionController.state.transactions,
    async stop(): Promise<void> {
      await trader.end();
      await world.stop();
    },
  };
  return trader;
}
