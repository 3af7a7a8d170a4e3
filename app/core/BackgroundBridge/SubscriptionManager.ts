import { createScaffoldMiddleware, type Middleware } from '@nembra/json-rpc-engine';
import type { BlockTracker, NetworkClient, Provider } from '@nembra/network-controller';
import { type Hex, isHex, isObject, rpcErrors, toHex } from '@nembra/primitives';
import { AppLogger } from '~/util/logger';

type Notify = (notification: { method: 'eth_subscription'; params: { subscription: Hex; result: unknown } }) => void;

/** The limit for each page, because each subscription asks the node at every block. */
const MOST_SUBSCRIPTIONS = 20;
/** After a long pause, only this many of the latest blocks are read. */
const MOST_BLOCKS = 100n;

type Read = (blocks: { from: bigint; to: bigint }) => Promise<unknown[]>;

/** Notifies a connection of new blocks and events. It polls, since the nodes are only reached over HTTP. */
export class SubscriptionManager {
  readonly #notify: Notify;
  readonly #endings = new Map<Hex, () => void>();

  constructor(notify: Notify) {
    this.#notify = notify;
  }

  /** Answers "eth_subscribe" and "eth_unsubscribe" on the network of each request. */
  createMiddleware(getClient: (networkClientId: string) => NetworkClient): Middleware {
    return createScaffoldMiddleware({
      eth_subscribe: async ({ params, networkClientId = '' }, response, _next, end) => {
        response.result = this.subscribe(Array.isArray(params) ? params : [], getClient(networkClientId));
        end();
      },
      eth_unsubscribe: ({ params }, response, _next, end) => {
        response.result = this.unsubscribe(Array.isArray(params) ? params[0] : undefined);
        end();
      },
    });
  }

  subscribe(
    [kind, filter]: unknown[],
    { provider, blockTracker }: Pick<NetworkClient, 'provider' | 'blockTracker'>,
  ): Hex {
    if (this.#endings.size >= MOST_SUBSCRIPTIONS) throw rpcErrors.limitExceeded('Too many subscriptions.');
    const id: Hex = `0x${crypto.randomUUID().replaceAll('-', '')}`;
    this.#endings.set(
      id,
      follow(blockTracker, createRead(kind, filter, provider), (result) => this.#tell(id, result)),
    );
    return id;
  }

  unsubscribe(id: unknown): boolean {
    const end = isHex(id) ? this.#endings.get(id) : undefined;
    end?.();
    return end !== undefined && this.#endings.delete(id as Hex);
  }

  destroy(): void {
    for (const end of this.#endings.values()) end();
    this.#endings.clear();
  }

  #tell(subscription: Hex, result: unknown): void {
    if (this.#endings.has(subscription)) this.#notify({ method: 'eth_subscription', params: { subscription, result } });
  }
}

function createRead(kind: unknown, filter: unknown, provider: Provider): Read {
  if (kind === 'newHeads') {
    return async ({ from, to }) => {
      const numbers = Array.from({ length: Number(to - from) + 1 }, (_, index) => toHex(from + BigInt(index)));
      const blocks = await Promise.all(
        numbers.map((number) => provider.request({ method: 'eth_getBlockByNumber', params: [number, false] })),
      );
      return blocks.filter(Boolean).map(withoutTransactions);
    };
  }
  if (kind === 'logs') {
    const { address, topics } = isObject(filter) ? filter : {};
    return async ({ from, to }) => {
      const range = { fromBlock: toHex(from), toBlock: toHex(to) };
      const logs = await provider.request({ method: 'eth_getLogs', params: [{ address, topics, ...range }] });
      return Array.isArray(logs) ? logs : [];
    };
  }
  throw rpcErrors.invalidParams(`Subscription to "${String(kind)}" is not supported.`);
}

/** A block header is the block without its transactions and uncles. */
function withoutTransactions(block: unknown): unknown {
  const { transactions: _transactions, uncles: _uncles, ...head } = block as Record<string, unknown>;
  return head;
}

/** Reads each range of new blocks once and in order. Returns a function that stops it. */
function follow(blockTracker: BlockTracker, read: Read, tell: (result: unknown) => void): () => void {
  const current = blockTracker.getCurrentBlock();
  let last = current === null ? undefined : BigInt(current);
  let work = Promise.resolve();
  const hear = (blockNumber: Hex): void => {
    work = work.then(async () => {
      const to = BigInt(blockNumber);
      if (last !== undefined && to <= last) return;
      const next = last === undefined ? to : last + 1n;
      const from = to - next >= MOST_BLOCKS ? to - MOST_BLOCKS + 1n : next;
      try {
        for (const result of await read({ from, to })) tell(result);
        last = to;
      } catch {
        // The next block retries this range.
        AppLogger.log('A subscription could not be served');
      }
    });
  };
  blockTracker.on('latest', hear);
  return () => blockTracker.removeListener('latest', hear);
}
