import { type Asset, fetchTokenDecimals } from '@nembra/chain-moxel';
import { withTimeLimit } from '@nembra/controller-host';
import {
  type CaipAssetType,
  cleanLabel,
  getNativeAssetForChainId,
  isTronAddress,
  TrxScope,
  toBatches,
} from '@nembra/primitives';
import { hexToBytes } from '@noble/hashes/utils';
import { type Node, readObject, readWhole, tokenCalls } from './node';
import { say } from './texts';

export const scope = TrxScope.Mainnet;
const { assetId, ...description } = getNativeAssetForChainId(scope);
export const coin: Asset = { id: assetId, ...description };

const TOKEN_PREFIX = `${scope}/trc20:` as const;
export const toTokenId = (address: string): CaipAssetType => `${TOKEN_PREFIX}${address}`;
export const toTokenAddress = (id: string): string | undefined =>
  id.startsWith(TOKEN_PREFIX) ? id.slice(TOKEN_PREFIX.length) : undefined;

const MOST_DECIMALS = 36;
/** Anyone can send any number of tokens to an account. */
const MOST_TOKENS_AT_ONCE = 30;
const MOST_CONTRACTS_AT_ONCE = 10;
const LONGEST_CHECK_MS = 3_000;
export const HISTORY_PAGE = 200;

/** The ids under which the wallet lists an account's resources. */
export const resourceIds = {
  energy: `${scope}/slip44:energy`,
  bandwidth: `${scope}/slip44:bandwidth`,
  maxEnergy: `${scope}/slip44:maximum-energy`,
  maxBandwidth: `${scope}/slip44:maximum-bandwidth`,
  stakedForEnergy: `${scope}/slip44:195-staked-for-energy`,
  stakedForBandwidth: `${scope}/slip44:195-staked-for-bandwidth`,
  readyForWithdrawal: `${scope}/slip44:195-ready-for-withdrawal`,
  inLockPeriod: `${scope}/slip44:195-in-lock-period`,
  rewards: `${scope}/slip44:195-staking-rewards`,
} as const satisfies Record<string, CaipAssetType>;

export const isResource = (id: string): boolean => Object.values<string>(resourceIds).includes(id);

export function createTokens(node: Node) {
  const known = new Map<string, Asset>();
  /** Tokens whose decimals the token service has confirmed, or does not know. */
  const checked = new Set<string>();
  /** Contracts that returned no valid name or decimals. */
  const odd = new Set<string>();
  const learn = (address: string, { name, symbol, decimals }: Record<'name' | 'symbol' | 'decimals', unknown>) => {
    const places = Number(decimals);
    const label = cleanLabel(String(symbol ?? ''));
    if (!isTronAddress(address) || !Number.isInteger(places) || places < 0 || places > MOST_DECIMALS || !label) return;
    const asset = {
      id: toTokenId(address),
      symbol: label,
      name: cleanLabel(String(name ?? '')) || label,
      decimals: places,
    };
    known.set(asset.id, asset);
  };

  /** Token transfers include the token's data, which saves a request to every contract. */
  const listTransfers = async (address: string, query = `limit=${HISTORY_PAGE}`) => {
    const transfers = await node.list(`${address}/transactions/trc20?${query}`);
    return transfers.flatMap((transfer) => {
      const { transaction_id: id, from, to, value, token_info: info, block_timestamp: timestamp } = transfer;
      const { address: token, ...description } = readObject(info ?? {});
      if (typeof token !== 'string' || typeof id !== 'string' || typeof from !== 'string' || typeof to !== 'string')
        return [];
      if (!known.has(toTokenId(token))) learn(token, description as never);
      return [{ id, from, to, token, amount: readWhole(value), timestamp: Number(readWhole(timestamp)) }];
    });
  };

  const askContract = async (id: CaipAssetType) => {
    const contract = toTokenAddress(id);
    if (!contract || !isTronAddress(contract)) return;
    const read = async (data: string) => (await node.call({ owner: contract, contract, data })).words;
    const [name, symbol, decimals] = await Promise.all(
      [tokenCalls.name, tokenCalls.symbol, tokenCalls.decimals].map(read),
    );
    if (/^[\da-f]{64}$/i.test(decimals!)) {
      learn(contract, { name: readText(name!), symbol: readText(symbol!), decimals: BigInt(`0x${decimals}`) });
    }
    if (!known.has(id)) odd.add(id);
  };

  /**
   * With wrong decimals, ten times the typed amount could be sent. A token is not listed until the contract and the
   * service agree.
   */
  const checkDecimals = async (ids: readonly CaipAssetType[]) => {
    const unchecked = ids.filter((id) => known.has(id) && !checked.has(id));
    const asking = fetchTokenDecimals(unchecked);
    // Without an answer from the service, the tokens can still be used.
    const decimals = await withTimeLimit(asking, LONGEST_CHECK_MS, () => undefined).catch(() => undefined);
    if (!decimals) return;
    for (const id of unchecked) {
      if (!decimals.has(id) || decimals.get(id) === known.get(id)?.decimals) checked.add(id);
      else known.delete(id);
    }
  };

  return {
    listTransfers,

    /** Loads the data of all new tokens of an account with one request for its transfers. */
    async meet(address: string, tokens: Iterable<string>): Promise<void> {
      const isStrange = (token: string) => !known.has(toTokenId(token)) && !odd.has(toTokenId(token));
      if ([...tokens].some(isStrange)) await listTransfers(address).catch(() => undefined);
    },

    /**
     * An account that has never had coins is unknown to the node, but can hold tokens. Only its latest transfers are
     * listed, and strangers' tokens can fill them all, so the `earlier` ones are asked too. Undefined for a token that
     * gives no answer. Throws if the node answers for none of them.
     */
    async fetchBalances(address: string, earlier: readonly CaipAssetType[]): Promise<Map<string, bigint | undefined>> {
      const received = (await listTransfers(address)).map(({ token }) => token);
      const tokens = [...new Set([...earlier.flatMap((id) => toTokenAddress(id) ?? []), ...received])];
      const answers: PromiseSettledResult<bigint | undefined>[] = [];
      for (const batch of toBatches(tokens, MOST_TOKENS_AT_ONCE)) {
        answers.push(...(await Promise.allSettled(batch.map((token) => readTokenBalance(node, token, address)))));
      }
      const [first] = answers;
      if (first?.status === 'rejected' && answers.every(({ status }) => status === 'rejected')) throw first.reason;
      return new Map(
        answers.map((answer, index) => [tokens[index]!, answer.status === 'fulfilled' ? answer.value : undefined]),
      );
    },

    async find(ids: readonly CaipAssetType[]): Promise<Asset[]> {
      const missing = ids.filter((id) => !known.has(id) && !odd.has(id) && toTokenAddress(id));
      // One after the other, since nodes refuse many parallel requests. An invalid contract is skipped.
      for (const id of missing.slice(0, MOST_CONTRACTS_AT_ONCE)) await askContract(id).catch(() => undefined);
      await checkDecimals(ids);
      return ids.flatMap((id) => describeResource(id) ?? known.get(id) ?? []);
    },
  };
}

export type Tokens = ReturnType<typeof createTokens>;

export async function fetchTokenBalance(node: Node, token: string, owner: string): Promise<bigint> {
  const balance = await readTokenBalance(node, token, owner);
  if (balance === undefined) throw new Error('The token gave no balance');
  return balance;
}

/** Undefined if the contract answers with something else than a number. */
async function readTokenBalance(node: Node, token: string, owner: string): Promise<bigint | undefined> {
  const { words, hasFailed } = await node.call({ owner, contract: token, data: tokenCalls.balanceOf(owner) });
  return hasFailed || !/^[\da-f]{64}$/i.test(words) ? undefined : BigInt(`0x${words}`);
}

function describeResource(id: CaipAssetType): Asset | undefined {
  switch (id) {
    case resourceIds.energy:
    case resourceIds.maxEnergy:
      return { id, symbol: 'ENERGY', name: say('energy'), decimals: 0 };
    case resourceIds.bandwidth:
    case resourceIds.maxBandwidth:
      return { id, symbol: 'BANDWIDTH', name: say('bandwidth'), decimals: 0 };
    case resourceIds.stakedForEnergy:
    case resourceIds.stakedForBandwidth:
      return { id, symbol: `s${coin.symbol}`, name: say('staked'), decimals: coin.decimals };
    case resourceIds.readyForWithdrawal:
    case resourceIds.inLockPeriod:
    case resourceIds.rewards:
      return { id, symbol: coin.symbol, name: coin.name, decimals: coin.decimals };
    default:
      return undefined;
  }
}

/** Decodes a string from a contract: its offset, its length and its bytes. */
function readText(words: string): string {
  const length = Number.parseInt(words.slice(64, 128), 16);
  if (!Number.isInteger(length) || length > 256) return '';
  return new TextDecoder().decode(hexToBytes(words.slice(128, 128 + 2 * length)));
}
