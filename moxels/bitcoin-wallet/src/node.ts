import { request, ServiceError } from '@nembra/chain-moxel';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { RawTx } from '@scure/btc-signer';

type Stats = { funded_txo_sum: number; spent_txo_sum: number; tx_count: number };
export type Coin = { txid: string; vout: number; value: number; status: { confirmed: boolean } };
type Output = { scriptpubkey_address?: string; value: number };
export type NodeTransaction = {
  txid: string;
  vin: { txid: string; vout: number; prevout: Output | null }[];
  vout: Output[];
  fee: number;
  status: { confirmed: boolean; block_time?: number };
};
type Spending = { spent: boolean; txid?: string; status?: { confirmed: boolean } };

const HISTORY_PAGE = 25;
/** The number of history pages that are searched for coins when the node does not list them. */
const MOST_PAGES = 100;

/** The requests to a node with an address index. */
export function createNode(url: string) {
  const get = <Result>(path: string) => request<Result>(`${url}${path}`);
  const getHistory = (address: string, after?: string | null) =>
    get<NodeTransaction[]>(`/address/${address}/txs${after ? `/chain/${after}` : ''}`);

  /**
   * The history begins with the newest transactions, so a spending transaction is read before the coins that it
   * spends.
   */
  const readCoins = async (address: string): Promise<Coin[]> => {
    const coins: Coin[] = [];
    const spent = new Set<string>();
    let last: NodeTransaction | undefined;
    for (let pages = 0; pages < MOST_PAGES; pages += 1) {
      const found = await getHistory(address, last?.txid);
      for (const { txid, vin, vout, status } of found) {
        for (const input of vin) spent.add(`${input.txid}:${input.vout}`);
        for (const [index, { scriptpubkey_address: owner, value }] of vout.entries()) {
          if (owner === address) coins.push({ txid, vout: index, value, status });
        }
      }
      last = found.at(-1);
      if (found.length < HISTORY_PAGE || !last?.status.confirmed) break;
    }
    return coins.filter(({ txid, vout }) => !spent.has(`${txid}:${vout}`));
  };

  return {
    getAddress: (address: string) => get<{ chain_stats: Stats; mempool_stats: Stats }>(`/address/${address}`),
    /** Nodes refuse to list more than a few hundred coins. */
    getCoins: (address: string) =>
      get<Coin[]>(`/address/${address}/utxo`).catch((error) => {
        if (error instanceof ServiceError && error.status === 400) return readCoins(address);
        throw error;
      }),
    getHistory,
    getFeeRates: () => get<Record<string, number>>('/fee-estimates'),
    getSpending: (txid: string, vout: number) => get<Spending>(`/tx/${txid}/outspend/${vout}`),
    /** Undefined for an unknown transaction. */
    getTransaction: (txid: string) => orNothing(get<NodeTransaction>(`/tx/${txid}`)),
    /** The outputs of a transaction. The node cannot falsify them, since the id is the hash of the transaction. */
    async getOutputs(txid: string) {
      const raw = RawTx.decode(hexToBytes(await get<string>(`/tx/${txid}/hex`)));
      const unsigned = RawTx.encode({ ...raw, segwitFlag: false, witnesses: undefined });
      if (bytesToHex(sha256(sha256(unsigned)).reverse()) !== txid) throw new Error('The node gave another transaction');
      return raw.outputs;
    },
    send: (hex: string) => request<string>(`${url}/tx`, { method: 'POST', body: hex }),
  };
}
export type Node = ReturnType<typeof createNode>;

async function orNothing<Result>(asked: Promise<Result>): Promise<Result | undefined> {
  try {
    return await asked;
  } catch (error) {
    if (error instanceof ServiceError && error.status === 404) return undefined;
    throw error;
  }
}
