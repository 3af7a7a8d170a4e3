import type { AccountTransaction, ValueTransfer } from '@nembra/api-platform-client';
import {
  type Address,
  erc20Abi,
  erc721Abi,
  erc1155Abi,
  type Hex,
  type Log,
  parseEventLogs,
  type Transaction,
} from 'viem';
import type { Surroundings } from '../backends/backend';
import { connectToChain, type LocalChain } from './connectToChain';
import { rpc } from './rpc';
import { startingBalances } from './startingBalances';
import { beginsBlank, startingTokens } from './startingState';

/** What a contract reports of itself. Only a fungible token has `decimals`. */
export type ContractFacts = { address: Address; name?: string; symbol?: string; decimals?: number };
export type IndexedToken = ContractFacts & { symbol: string; decimals: number };
/** `position` orders the transactions of one block. */
export type IndexedTransaction = AccountTransaction & { blockNumber: number; position: number };

type Call = {
  action: { callType?: string; from: Address; to: Address; value?: Hex };
  traceAddress: number[];
  error?: string;
};

const indexes = new Map<string, ChainIndex>();

export type ChainRecords = Pick<ChainIndex, 'tokens' | 'transactions' | 'readHoldings'>;

/**
 * Returns the index of a chain, updated to the newest block and shared by all stand-ins. A chain that isn't running
 * is answered from its initial state, because starting every network that a wallet asks about would take a process
 * each. Only the tokens and the data of `account` are complete then.
 */
export async function readChainIndex(
  { worldUrl, hasChainStarted }: Pick<Surroundings, 'worldUrl' | 'hasChainStarted'>,
  { chainId, account }: { chainId: number; account?: Address },
): Promise<ChainRecords> {
  if (!hasChainStarted(chainId) && (!account || beginsBlank(chainId, account))) {
    return {
      tokens: describeStartingTokens(chainId),
      transactions: [],
      readHoldings: async (address) => ({ wei: startingBalances.get(address) ?? 0n, tokens: [] }),
    };
  }
  const key = `${worldUrl}/${chainId}`;
  const index = indexes.get(key) ?? new ChainIndex({ worldUrl, chainId });
  indexes.set(key, index);
  await index.catchUp();
  return index;
}

/** Transactions, tokens and contracts of a chain, read from its blocks on request. Addresses are in lower case. */
class ChainIndex {
  readonly chain: LocalChain;
  /** All transactions, the oldest first. */
  transactions: IndexedTransaction[] = [];
  readonly #contracts = new Map<Address, ContractFacts>();
  #last: { number: bigint; hash: Hex } | undefined;
  #turn: Promise<unknown> = Promise.resolve();

  constructor(place: { worldUrl: string; chainId: number }) {
    this.chain = connectToChain(place);
  }

  get tokens(): IndexedToken[] {
    return [...this.#contracts.values()].filter(
      (facts): facts is IndexedToken => facts.symbol !== undefined && facts.decimals !== undefined,
    );
  }

  /** The balances of an address, in smallest units: its coins, and every token that it ever received. */
  async readHoldings(owner: Address): Promise<{ wei: bigint; tokens: (IndexedToken & { amount: bigint })[] }> {
    const transfers = this.transactions.flatMap(({ valueTransfers }) => valueTransfers);
    const received = new Set(transfers.filter(({ to }) => to === owner).map(({ contractAddress }) => contractAddress));
    const held = this.tokens.filter(({ address }) => received.has(address));
    const [wei, amounts] = await Promise.all([
      this.chain.getBalance({ address: owner }),
      this.chain.multicall({
        batchSize: 0,
        contracts: held.map(
          ({ address }) => ({ address, abi: erc20Abi, functionName: 'balanceOf', args: [owner] }) as const,
        ),
      }),
    ]);
    return { wei, tokens: held.map((token, index) => ({ ...token, amount: amounts[index]?.result ?? 0n })) };
  }

  catchUp(): Promise<void> {
    const done = this.#turn.then(() => this.#readNewBlocks());
    this.#turn = done.catch(() => {});
    return done;
  }

  async #readNewBlocks(): Promise<void> {
    const newest = await this.chain.getBlock();
    if (newest.hash === this.#last?.hash) return;
    if (await this.#wasReverted(newest.number)) {
      this.transactions = [];
      this.#contracts.clear();
      this.#last = undefined;
    }
    if (!this.#last) {
      for (const token of describeStartingTokens(this.chain.chain.id)) this.#contracts.set(token.address, token);
    }
    for (let number = (this.#last?.number ?? -1n) + 1n; number <= newest.number; number++) {
      const block = await this.chain.getBlock({ blockNumber: number, includeTransactions: true });
      const timestamp = Number(block.timestamp) * 1000;
      this.transactions.push(...(await Promise.all(block.transactions.map((sent) => this.#read(sent, timestamp)))));
      this.#last = { number, hash: block.hash };
    }
  }

  async #wasReverted(newestNumber: bigint): Promise<boolean> {
    if (!this.#last) return false;
    const { number, hash } = this.#last;
    return newestNumber < number || (await this.chain.getBlock({ blockNumber: number })).hash !== hash;
  }

  async #read({ hash, from, to, value, input, nonce }: Transaction, timestamp: number): Promise<IndexedTransaction> {
    const receipt = await this.chain.getTransactionReceipt({ hash });
    const isError = receipt.status !== 'success';
    if (receipt.contractAddress && !isError) await this.#describe(receipt.contractAddress);
    const paid = to && value > 0n ? [this.#toCoinTransfer({ from, to, value }, 'normal')] : [];
    return {
      chainId: `eip155:${this.chain.chain.id}`,
      hash,
      timestamp,
      blockNumber: Number(receipt.blockNumber),
      position: receipt.transactionIndex,
      from: lower(from),
      to: to ? lower(to) : undefined,
      value: String(value),
      methodId: to && input.length >= 10 ? (input.slice(0, 10) as Hex) : undefined,
      nonce,
      isError,
      gasUsed: String(receipt.gasUsed),
      effectiveGasPrice: String(receipt.effectiveGasPrice),
      valueTransfers: isError
        ? []
        : [...paid, ...(await this.#readInnerPayments(hash)), ...(await this.#readTokenTransfers(receipt.logs))],
    };
  }

  /** Transfers of coins by contracts, for example in a batch. */
  async #readInnerPayments(hash: Hex): Promise<ValueTransfer[]> {
    const calls = (await rpc(this.chain.chain.rpcUrls.default.http[0], 'trace_transaction', [hash])) as Call[];
    const failed = calls.filter(({ error }) => error).map(({ traceAddress }) => traceAddress);
    const wasUndone = (path: number[]) => failed.some((start) => start.every((step, depth) => path[depth] === step));
    return calls
      .filter(({ action, traceAddress: path }) => action.callType === 'call' && path.length > 0 && !wasUndone(path))
      .map(({ action }) => ({ ...action, value: BigInt(action.value ?? 0) }))
      .filter(({ value }) => value > 0n)
      .map((payment) => this.#toCoinTransfer(payment, 'internal'));
  }

  #toCoinTransfer({ from, to, value }: { from: Address; to: Address; value: bigint }, transferType: string) {
    return { from: lower(from), to: lower(to), amount: String(value), decimal: 18, transferType };
  }

  async #readTokenTransfers(logs: Log[]): Promise<ValueTransfer[]> {
    const transfers: ValueTransfer[] = [];
    for (const log of logs) {
      for (const { from, to, amount, tokenId, transferType } of readMoves(log)) {
        const { address: contractAddress, name, symbol, decimals: decimal } = await this.#describe(log.address);
        const move = { from: lower(from), to: lower(to), amount: String(amount), tokenId: tokenId?.toString() };
        transfers.push({ ...move, transferType, contractAddress, name, symbol, decimal });
      }
    }
    return transfers;
  }

  async #describe(contract: Address): Promise<ContractFacts> {
    const address = lower(contract);
    const known = this.#contracts.get(address);
    if (known) return known;
    const token = { address, abi: erc20Abi } as const;
    const [name, symbol, decimals] = await this.chain.multicall({
      contracts: [
        { ...token, functionName: 'name' },
        { ...token, functionName: 'symbol' },
        { ...token, functionName: 'decimals' },
      ],
    });
    const facts = { address, name: name.result, symbol: symbol.result, decimals: decimals.result };
    this.#contracts.set(address, facts);
    return facts;
  }
}

function describeStartingTokens(chainId: number): IndexedToken[] {
  return startingTokens(chainId).map(({ address, name, symbol, decimals }) => ({
    address: lower(address),
    name,
    symbol,
    decimals,
  }));
}

type Move = { from: Address; to: Address; amount: bigint; tokenId?: bigint; transferType: string };

function readMoves(log: Log): Move[] {
  const logs = [log];
  // ERC-20 and ERC-721 share one event. Only ERC-721 indexes its last value.
  const transfers =
    log.topics.length === 4
      ? parseEventLogs({ logs, abi: erc721Abi, eventName: 'Transfer' }).map(({ args }) => ({
          ...args,
          amount: 1n,
          transferType: 'erc721',
        }))
      : parseEventLogs({ logs, abi: erc20Abi, eventName: 'Transfer' }).map(({ args }) => ({
          ...args,
          amount: args.value,
          transferType: 'erc20',
        }));
  const copies = parseEventLogs({ logs, abi: erc1155Abi, eventName: 'TransferSingle' }).map(({ args }) => ({
    ...args,
    amount: args.value,
    tokenId: args.id,
    transferType: 'erc1155',
  }));
  return [...transfers, ...copies];
}

function lower(address: Address): Address {
  return address.toLowerCase() as Address;
}
