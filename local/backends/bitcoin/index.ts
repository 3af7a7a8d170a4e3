/*
 * Keeps a Bitcoin ledger in memory and serves it over HTTP. A single `BitcoinNode` holds the
 * state, and the routes derive their answers from its `entries` and `spending` maps on each
 * request, so a mined block shows up at once. Money enters through `fund`, transactions enter
 * through `POST /tx`, and a timer moves both kinds of waiting work forward by mining the mempool.
 * Histories, coins and totals of an address share one scan of the entries, which keeps them
 * consistent with each other. The scenarios reuse these handlers and change either the mining or
 * the answer.
 */
import { isBtcMainnetAddress } from '@nembra/primitives';
import * as v from 'valibot';
import { parseUnits } from 'viem/utils';
import { foreignAssets } from '../../chain/foreignAssets';
import { RequestError } from '../../http';
import { testWallets } from '../../wallets';
import { type Backend, command, notFound, type Surroundings } from '../backend';
import { endpoints } from '../route';
import { BitcoinNode, BitcoinRefusal, readAddress, toId } from './BitcoinNode';

/** The balance of a newly funded account. */
const FIRST_COINS = '0.5';
/**
 * Both transaction lists cut settled transactions at this length, so a client that asks for the
 * page after the last id it got misses none.
 */
const PAGE = 25;
/** A node lists no more than this of the transactions that wait for a block. */
const MOST_WAITING = 50;
/**
 * A longer list is refused as a whole with status 400 rather than cut short, so a client cannot
 * mistake a part for the full balance.
 */
const MOST_COINS = 500;
const { btc } = foreignAssets;

/** A node with an address index, with the API of Esplora. */
export function createBitcoin(world: Surroundings) {
  const node = new BitcoinNode(world.now);
  // Checks the address before minting, so that a bad one is reported as a 400. With Bitcoin's 8
  // decimals, "0.5" coins become 50,000,000 units.
  const fund = ({ address, coins }: { address: string; coins: string }) => {
    if (!isBtcMainnetAddress(address)) throw new RequestError(400, 'This is no address on Bitcoin');
    node.mint(address, parseUnits(coins, btc.decimals));
    return `${coins} ${btc.symbol} on Bitcoin`;
  };
  fund({ address: testWallets.funded.bitcoin, coins: FIRST_COINS });
  // The scenario is read at each tick, so leaving `held` mines everything that has waited in one
  // block, at most 500 ms later. An empty mempool adds no block.
  world.every(500, () => {
    if (world.scenarioOf('bitcoin') !== 'held') node.advance();
  });

  // An id without an entry also reads as unconfirmed, so callers that must tell the two apart
  // check `entries` first.
  const status = (id: string) => {
    const block = node.entries.get(id)?.block;
    return block ? { confirmed: true, block_height: block.height, block_time: block.time } : { confirmed: false };
  };
  // JSON has no bigint, hence the conversion. It is exact up to 2^53 - 1, and 21 million coins are
  // only 2.1e15 units. A script without an address leaves its address field out of the JSON.
  const output = ({ script, value }: { script: Uint8Array; value: bigint }) => ({
    scriptpubkey: Buffer.from(script).toString('hex'),
    scriptpubkey_address: readAddress(script),
    value: Number(value),
  });
  // The id must exist: callers take it from `listOf` or check it before. Minted money has an empty
  // `spent`, so its inputs show no previous output and count as coinbase.
  const describe = (id: string) => {
    const { transaction, spent, fee } = node.entries.get(id)!;
    return {
      txid: id,
      version: transaction.version,
      locktime: transaction.locktime,
      vin: transaction.ins.map(({ hash, index }, at) => ({
        txid: toId(hash),
        vout: index,
        prevout: spent[at] ? output(spent[at]) : null,
        is_coinbase: spent.length === 0,
      })),
      vout: transaction.outs.map(output),
      size: transaction.byteLength(),
      weight: transaction.weight(),
      fee: Number(fee),
      status: status(id),
    };
  };
  /** The transactions of an address, the newest first. */
  const listOf = (address: string) =>
    [...node.entries]
      .filter(([, { transaction, spent }]) =>
        [...transaction.outs, ...spent].some(({ script }) => readAddress(script) === address),
      )
      .map(([id]) => id)
      .reverse();
  // Includes outputs that still wait for a block. An output disappears as soon as its spender is
  // submitted, since `submit` records the spending before any block is mined.
  const coinsOf = (address: string) =>
    listOf(address).flatMap((txid) =>
      node.entries.get(txid)!.transaction.outs.flatMap(({ script, value }, vout) => {
        const isHeld = readAddress(script) === address && !node.spending.has(`${txid}:${vout}`);
        return isHeld ? [{ txid, vout, value: Number(value), status: status(txid) }] : [];
      }),
    );
  // Settled and waiting sums are separate, and a balance is funded minus spent over both. If
  // 50,000,000 settled units are spent with 39,999,000 as change, the waiting part has 39,999,000
  // funded and 50,000,000 spent.
  const statsOf = (address: string, isSettled: boolean) => {
    const ids = listOf(address).filter((id) => status(id).confirmed === isSettled);
    const sum = (outputs: { script: Uint8Array; value: bigint }[]) =>
      Number(outputs.reduce((total, { script, value }) => total + (readAddress(script) === address ? value : 0n), 0n));
    const entries = ids.map((id) => node.entries.get(id)!);
    return {
      tx_count: ids.length,
      funded_txo_sum: sum(entries.flatMap(({ transaction }) => transaction.outs)),
      spent_txo_sum: sum(entries.flatMap(({ spent }) => spent)),
    };
  };

  const normal = endpoints({
    'GET /address/:address': ({ values: [address] }) => ({
      body: { address, chain_stats: statsOf(address!, true), mempool_stats: statsOf(address!, false) },
    }),
    'GET /address/:address/utxo': ({ values: [address] }) => {
      const coins = coinsOf(address!);
      if (coins.length <= MOST_COINS) return { body: coins };
      return {
        status: 400,
        body: `Too many unspent transaction outputs (>${MOST_COINS}). Contact support to raise limits.`,
      };
    },
    'GET /address/:address/txs': ({ values: [address] }) => {
      const ids = listOf(address!);
      // The two limits apply separately, so many waiting transactions do not push settled ones off
      // the first page.
      const waiting = ids.filter((id) => !status(id).confirmed).slice(0, MOST_WAITING);
      const settled = ids.filter((id) => status(id).confirmed).slice(0, PAGE);
      return { body: [...waiting, ...settled].map(describe) };
    },
    'GET /address/:address/txs/chain/:last': ({ values: [address, last] }) => {
      const settled = listOf(address!).filter((id) => status(id).confirmed);
      // An id at index 24 continues at 25. An unknown id gives -1 + 1 = 0 and so starts again with
      // the newest.
      const from = settled.indexOf(last!) + 1;
      return { body: settled.slice(from, from + PAGE).map(describe) };
    },
    'GET /fee-estimates': () => ({ body: { '1': 12.4, '3': 8.2, '6': 4.1, '144': 1 } }),
    'GET /blocks/tip/height': () => ({ body: `${node.height}` }),
    'GET /tx/:id': ({ values: [id] }) => (node.entries.has(id!) ? { body: describe(id!) } : notFound),
    'GET /tx/:id/hex': ({ values: [id] }) => {
      const entry = node.entries.get(id!);
      return entry ? { body: entry.transaction.toHex() } : notFound;
    },
    'GET /tx/:id/outspend/:vout': ({ values: [id, vout] }) => {
      // The key must have the form that `submit` writes, `id:index`. An output that does not exist
      // is reported as unspent.
      const by = node.spending.get(`${id}:${vout}`);
      return { body: by ? { spent: true, txid: by, status: status(by) } : { spent: false } };
    },
    'POST /tx': ({ body }) => {
      try {
        return { body: node.submit(String(body)) };
      } catch (error) {
        // Only refusals by the node become an answer in the node's wording; other errors are
        // passed on.
        if (!(error instanceof BitcoinRefusal)) throw error;
        return { status: 400, body: `sendrawtransaction RPC error: {"code":-26,"message":"${error.message}"}` };
      }
    },
  });

  return {
    scenarios: {
      normal,
      /** Accepts transactions but never mines them. */
      held: normal,
      empty: normal,
      /** Lists each output with a tenth of its value. */
      belittling: (request) => {
        // Other paths keep the true values, so the list contradicts the address totals: 50,000,000
        // units are listed as 5,000,000. A signature covers the value of the spent output, so
        // `submit` refuses one made with a reduced value.
        if (!request.path.endsWith('/utxo')) return normal(request);
        const [, address] = /address\/(\w+)/.exec(request.path)!;
        return { body: coinsOf(address!).map((coin) => ({ ...coin, value: Math.floor(coin.value / 10) })) };
      },
      // Any path gets this valid JSON of the wrong shape, with a text in place of the totals.
      wrong: () => ({ body: { chain_stats: 'many' } }),
    },
    commands: {
      fund: command({
        input: v.object({ address: v.string(), coins: v.optional(v.string(), FIRST_COINS) }),
        run: fund,
        button: { label: 'Pay an account', example: { address: testWallets.new.bitcoin } },
      }),
    },
  } satisfies Backend;
}
