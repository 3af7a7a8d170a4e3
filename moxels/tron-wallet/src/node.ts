import { request } from '@nembra/chain-moxel';
import { isObject, isTronAddress } from '@nembra/primitives';
import { bytesToHex } from '@noble/hashes/utils';
import { fromAddress, fromWord, toWord } from './addresses';
import type { Block, Vote } from './transactions';

type Answer = Record<string, unknown>;

/** The account's free resources for transactions, which are used up before coins are charged. */
export type Resources = { freeBandwidth: bigint; bandwidth: bigint; energy: bigint; totals: Record<string, bigint> };
export type Prices = {
  byte: bigint;
  energy: bigint;
  openAccount: bigint;
  openAccountBandwidth: bigint;
  memo: bigint;
};
export type CallResult = {
  words: string;
  energy: bigint;
  /** Whether the call would fail. */
  hasFailed: boolean;
  /** A transfer without a token is in coins. */
  transfers: { token?: string; from: string; to: string; amount: bigint }[];
};
export type Account = {
  coins: bigint;
  isOpen: boolean;
  staked: { energy: bigint; bandwidth: bigint };
  /** Coins that are being unstaked, and when they are available. */
  unstaking: { amount: bigint; readyAt: number }[];
  /** The witnesses that have the stake's votes. */
  votes: Vote[];
  /** The rewards of earlier votes, which stay after everything is unstaked. Those of the current votes are not in it. */
  allowance: bigint;
  /** When the account claimed its rewards for the last time. */
  claimedAt: number;
};
export type Receipt = {
  fee: bigint;
  hasFailed: boolean;
  timestamp: number;
  /** The unstaked coins or rewards that the account has claimed. */
  claimed: bigint;
};

const TRANSFER_EVENT = 'ddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';

/** The requests to a full node, and to the history service beside it. */
export function createNode(url: string) {
  const ask = async (method: string, json: object) =>
    readObject(await request<unknown>(`${url}/wallet/${method}`, { json }));
  const list = async (path: string): Promise<Answer[]> => {
    const { data } = readObject(await request<unknown>(`${url}/v1/accounts/${path}`));
    if (!Array.isArray(data)) throw new Error('Expected a list');
    return data.filter((entry): entry is Answer => isObject(entry));
  };
  return {
    list,
    /** The newest block. */
    async fetchBlock(): Promise<Block> {
      const { blockID, block_header: header } = await ask('getblock', { detail: false });
      const { timestamp } = readObject(readObject(header).raw_data);
      if (typeof blockID !== 'string' || !/^[\da-f]{64}$/i.test(blockID)) throw new Error('The block has no id');
      return { id: blockID, timestamp: Number(readWhole(timestamp)) };
    },

    async fetchAccount(address: string): Promise<Account> {
      const account = await ask('getaccount', { address, visible: true });
      const { balance, frozenV2, unfrozenV2, votes: given, create_time: createdAt } = account;
      const staked = { energy: 0n, bandwidth: 0n };
      for (const { type, amount } of Array.isArray(frozenV2) ? frozenV2.map(readObject) : []) {
        if (type === 'ENERGY') staked.energy += readWhole(amount);
        else if (type === undefined || type === 'BANDWIDTH') staked.bandwidth += readWhole(amount);
      }
      const unstaking = (Array.isArray(unfrozenV2) ? unfrozenV2.map(readObject) : []).map((exit) => ({
        amount: readWhole(exit.unfreeze_amount),
        readyAt: Number(readWhole(exit.unfreeze_expire_time)),
      }));
      const votes = (Array.isArray(given) ? given.map(readObject) : []).map((vote) => {
        const witness = String(vote.vote_address);
        if (!isTronAddress(witness)) throw new Error('The node gave no address');
        return { witness, count: readWhole(vote.vote_count) };
      });
      const isOpen = createdAt !== undefined || balance !== undefined;
      const [allowance, claimedAt] = [readWhole(account.allowance), Number(readWhole(account.latest_withdraw_time))];
      return { coins: readWhole(balance), isOpen, staked, unstaking, votes, allowance, claimedAt };
    },

    /** The tokens of an account that has had coins. */
    async fetchTokens(address: string): Promise<Map<string, bigint>> {
      const [history] = await list(address);
      const held = (Array.isArray(history?.trc20) ? history.trc20 : []).flatMap((entry) =>
        Object.entries(readObject(entry)),
      );
      return new Map(held.map(([token, amount]) => [token, readWhole(amount)]));
    },

    /** The rewards that have not been claimed yet. */
    fetchRewards: async (address: string): Promise<bigint> =>
      readWhole((await ask('getReward', { address, visible: true })).reward),

    async fetchResources(address: string): Promise<Resources> {
      const found = await ask('getaccountresource', { address, visible: true });
      const left = (limit: string, used: string) => {
        const rest = readWhole(found[limit]) - readWhole(found[used]);
        return rest > 0n ? rest : 0n;
      };
      return {
        freeBandwidth: left('freeNetLimit', 'freeNetUsed'),
        bandwidth: left('NetLimit', 'NetUsed'),
        energy: left('EnergyLimit', 'EnergyUsed'),
        totals: {
          bandwidth: readWhole(found.freeNetLimit) + readWhole(found.NetLimit),
          energy: readWhole(found.EnergyLimit),
        },
      };
    },

    async fetchPrices(): Promise<Prices> {
      const { chainParameter } = await ask('getchainparameters', {});
      if (!Array.isArray(chainParameter)) throw new Error('The node gave no prices');
      const prices = new Map(chainParameter.map(readObject).map(({ key, value }) => [key, value]));
      const read = (key: string) => {
        if (!prices.has(key)) throw new Error(`The node gave no ${key}`);
        return readWhole(prices.get(key));
      };
      return {
        byte: read('getTransactionFee'),
        energy: read('getEnergyFee'),
        openAccount: read('getCreateNewAccountFeeInSystemContract'),
        openAccountBandwidth: read('getCreateAccountFee'),
        memo: read('getMemoFee'),
      };
    },

    /** Simulates a contract call; nothing is stored. */
    async call({
      owner,
      contract,
      data,
      coins = 0n,
    }: {
      owner: string;
      contract: string;
      data: string;
      coins?: bigint;
    }): Promise<CallResult> {
      const answer = await ask('triggerconstantcontract', {
        // With hex addresses in the request, the response has hex addresses too.
        owner_address: bytesToHex(fromAddress(owner)),
        contract_address: bytesToHex(fromAddress(contract)),
        data,
        ...(coins > 0n && { call_value: Number(coins) }),
      });
      const result = readObject(answer.result);
      const [words = ''] = Array.isArray(answer.constant_result) ? answer.constant_result : [];
      const read = (list: unknown) => (Array.isArray(list) ? list.map(readObject) : []);
      return {
        words: typeof words === 'string' ? words : '',
        energy: readWhole(answer.energy_used),
        hasFailed: result.result !== true || result.message !== undefined,
        transfers: [
          ...read(answer.logs).flatMap(readTransferLog),
          ...read(answer.internal_transactions).flatMap(readCoinTransfer),
        ],
      };
    },

    /** Undefined for a transaction that is not in a block. */
    async fetchReceipt(id: string): Promise<Receipt | undefined> {
      const receipt = await ask('gettransactioninfobyid', { value: id });
      if (receipt.id !== id) return undefined;
      return {
        fee: readWhole(receipt.fee),
        hasFailed: receipt.result === 'FAILED',
        timestamp: Number(readWhole(receipt.blockTimeStamp)),
        claimed: readWhole(receipt.withdraw_expire_amount) + readWhole(receipt.withdraw_amount),
      };
    },

    /** Returns an error code when the transaction was refused. */
    async broadcast(transaction: string): Promise<{ code?: string }> {
      const { result, code } = await ask('broadcasthex', { transaction });
      if (result === true) return {};
      // An unclear response must not be reported as a failure: if the network has the transaction, the user would pay
      // again.
      if (typeof code !== 'string') throw new Error('The node does not say what became of the transaction');
      return { code };
    },
  };
}

export type Node = ReturnType<typeof createNode>;

export const readObject = (value: unknown): Answer => {
  if (!isObject(value)) throw new Error('The node answered with something else');
  return value as Answer;
};

/** The node leaves out fields that are zero. */
export function readWhole(value: unknown): bigint {
  if (value === undefined) return 0n;
  const isWhole = typeof value === 'number' ? Number.isSafeInteger(value) : /^\d{1,78}$/.test(String(value));
  if (!isWhole || typeof value === 'object') throw new Error('The node gave no whole number');
  return BigInt(value as number | string);
}

function readTransferLog({ address, topics, data }: Answer): CallResult['transfers'] {
  if (!Array.isArray(topics) || topics[0] !== TRANSFER_EVENT || topics.length !== 3) return [];
  if (typeof address !== 'string' || typeof data !== 'string' || !/^[\da-f]{64}$/i.test(data)) return [];
  return [
    {
      token: fromWord(address),
      from: fromWord(String(topics[1])),
      to: fromWord(String(topics[2])),
      amount: BigInt(`0x${data}`),
    },
  ];
}

/** Coins that a contract has sent on. */
function readCoinTransfer({
  caller_address: from,
  transferTo_address: to,
  callValueInfo: values,
  rejected,
}: Answer): CallResult['transfers'] {
  if (rejected === true || typeof from !== 'string' || typeof to !== 'string' || !Array.isArray(values)) return [];
  return values
    .map(readObject)
    .filter(({ callValue, tokenId }) => callValue && !tokenId)
    .map(({ callValue }) => ({ from: fromWord(from), to: fromWord(to), amount: readWhole(callValue) }));
}

/** The selectors of token methods, in hex. */
export const tokenCalls = {
  name: '06fdde03',
  symbol: '95d89b41',
  decimals: '313ce567',
  balanceOf: (owner: string) => `70a08231${toWord(owner)}`,
  transfer: (to: string, amount: bigint) => `a9059cbb${toWord(to)}${amount.toString(16).padStart(64, '0')}`,
};
