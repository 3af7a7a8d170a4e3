import { AsyncLocalStorage } from 'node:async_hooks';
import { type DraftQuoteRequest, FeatureId, type QuoteResponse } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { testWallets } from 'local-world';
import { type Address, erc20Abi } from 'viem';
import { expect } from 'vitest';
import { awaitMoment } from './awaitMoment';
import { startAppWorld } from './startAppWorld';
import type { StartedWallet } from './startWallet';

export type Trader = Awaited<ReturnType<typeof startTrader>>;

type Moment = { request: RegExp; when: 'before' | 'after'; time: number };

const [wallet] = testWallets.funded.addresses;

/** Starts a wallet without screens that trades on the local chains, with functions that read the results. */
export async function startTrader() {
  const {
    world,
    control,
    chains: [ethereum, arbitrum],
  } = await startAppWorld(1, 42161);
  const { startSignedInWallet, startWallet } = await import('./startWallet');
  const { takeSnapshot, restoreSnapshot } = await import('./phoneSnapshot');
  const { Engine } = await import('~/core/Engine');
  const { Authentication } = await import('~/core/Authentication');
  const send = globalThis.fetch;
  /** Silences the work of a killed app, which would otherwise continue in this process and repeat its requests. */
  const life = new AsyncLocalStorage<{ isOver: boolean }>();
  const silence = new Promise<never>(() => undefined);
  globalThis.fetch = (url, init) => (life.getStore()?.isOver ? silence : send(url, init));
  const sendWhileAlive = globalThis.fetch;
  let phone: StartedWallet | undefined;

  const chain = (chainId = 1) => (chainId === 1 ? ethereum : arbitrum);

  const trader = {
    world,
    wallet,
    chain,
    Engine,
    control,

    async begin(): Promise<void> {
      phone = await startSignedInWallet();
    },
    async end(): Promise<void> {
      await phone?.stop();
      phone = undefined;
    },

    /** Kills the app, and starts it again with the data that it has left. */
    async restart(): Promise<void> {
      const left = await takeSnapshot();
      phone = undefined;
      await Engine.destroyEngine();
      globalThis.fetch = sendWhileAlive;
      await restoreSnapshot(left);
      phone = await startWallet();
      await Authentication.unlockWallet({ password: testWallets.funded.password });
    },

    /** Kills the app right before a matching request is sent, or after it was processed. */
    async killDuring(work: () => Promise<unknown>, { request, when, time }: Moment): Promise<void> {
      const ours = { isOver: false };
      let count = 0;
      const killed = new Promise<void>((resolve) => {
        globalThis.fetch = async (url, init) => {
          const isMeant = life.getStore() === ours && !ours.isOver && request.test(String(init?.body));
          if (!isMeant || ++count !== time) return sendWhileAlive(url, init);
          if (when === 'after') await send(url, init);
          ours.isOver = true;
          resolve();
          return silence;
        };
      });
      await awaitMoment(killed, life.run(ours, work));
      await trader.restart();
    },

    balanceOf: (token: Address, chainId = 1): Promise<bigint> =>
      token === ZERO_ADDRESS
        ? chain(chainId).getBalance({ address: wallet })
        : chain(chainId).readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] }),

    allowanceOf: (token: Address, spender: Address): Promise<bigint> =>
      chain().readContract({ address: token, abi: erc20Abi, functionName: 'allowance', args: [wallet, spender] }),

    /** The number and total gas cost of the wallet's own transactions since a block. */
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

    /**
     * Requests quotes like the swap screen, or with several requests like the batch sale. Resolves when all quotes have
     * arrived.
     */
    async quote(...requests: DraftQuoteRequest[]): Promise<QuoteResponse[]> {
      const { BridgeController } = Engine.context;
      const feature_id = requests.length > 1 ? FeatureId.BATCH_SELL : FeatureId.UNIFIED_SWAP_BRIDGE;
      const usual = { srcChainId: '0x1', destChainId: '0x1', walletAddress: wallet, slippage: 0.5 };
      for (const [index, request] of requests.entries()) {
        const params = { ...usual, ...request };
        await BridgeController.updateBridgeQuoteRequestParams(params, { feature_id }, index, requests.length);
      }
      await expect.poll(() => BridgeController.state.quotesLoadingStatus).toBe('fetched');
      return BridgeController.state.quotes as QuoteResponse[];
    },

    history: () => Object.values(Engine.context.BridgeStatusController.state.txHistory),
    transactions: () => Engine.context.TransactionController.state.transactions,
    async stop(): Promise<void> {
      await trader.end();
      globalThis.fetch = send;
      await world.stop();
    },
  };
  return trader;
}
