/*
 * Simulates a transaction and works out which coins and tokens its sender gains or loses. A first
 * run yields the call trace, which gives the coin change, and the logs, which tell whose token
 * balances matter. The transaction is then run again for each such contract, with balance queries
 * on both sides of it, and the measured change is compared with the logged one. Errors on the way
 * end in one catch that turns them into a code and a message.
 */
import { type Hex, isSameHex, type Json, toHex } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, parseAbi, zeroAddress } from 'viem';
import {
  type BalanceChange,
  type NestedTransaction,
  type SimulationData,
  SimulationTokenStandard,
  type TokenBalanceChange,
  type TransactionParams,
} from '../types';
import { normalizeTransactionError } from '../utils/errors';
import { getOwnAddresses } from '../utils/getOwnAddresses';
import { projectLogger } from '../utils/log';
import type { NetworkRequest } from '../utils/network';
import { parseStandardTokenTransactionData } from '../utils/tokenData';
import { extractCallTraceErrors, extractRootRevert, sumNativeTransfers } from './callTrace';
import { SimulationError, SimulationInvalidResponseError, SimulationRevertedError } from './errors';
import { getEvents, getEventTokenIds, type TokenEvent } from './events';
import { getBestLoggedChange } from './getBestLoggedChange';
import { getTakenTokens } from './getTakenTokens';
import { getNativeBalance } from './nativeBalance';
import {
  type GetSimulationConfig,
  type SimulatedTransaction,
  type SimulationRequest,
  type SimulationResponse,
  type SimulationResult,
  simulateTransactions,
} from './simulateTransactions';

export type BalanceChangesRequest = NetworkRequest & {
  chainId: Hex;
  getSimulationConfig: GetSimulationConfig;
  txParams: TransactionParams;
  /** The calls of an atomic batch. */
  nestedTransactions?: NestedTransaction[];
  /** Transactions of the same sender that are sent after this one. The changes are then those of all together. */
  laterCalls?: NestedTransaction[];
  /** The time of the block to simulate in, in seconds since the epoch. */
  blockTime?: number;
};

export type BalanceChanges = { simulationData: SimulationData; gasUsed?: Hex; simulationRevert?: Json };

/**
 * Compared with a lower-cased message, so these texts have to be lower case themselves.
 */
const REVERT_TEXTS = ['execution reverted', 'insufficient funds for gas'];

/**
 * Simulates how the transaction changes the sender's balances, and what it takes from the user's other accounts. A
 * failure is returned in `error`.
 */
export async function getBalanceChanges(request: BalanceChangesRequest): Promise<BalanceChanges> {
  projectLogger('Request', request.txParams);
  let callTraceErrors: string[] | undefined;
  let simulationRevert: Json | undefined;
  try {
    const response = await baseRequest({ request, extra: { withCallTrace: true, withLogs: true } });
    const [result] = response.transactions;
    // Both values are extracted before the checks below can throw, because the result of a failed
    // simulation carries them too.
    callTraceErrors = extractCallTraceErrors(result?.callTrace);
    simulationRevert = extractRootRevert(result?.callTrace);
    if (!result) throw new SimulationInvalidResponseError();
    // A later call that fails also fails the whole result, since the changes are reported for all
    // calls together.
    const failure = response.transactions.find(({ error }) => error)?.error;
    if (failure) throw new SimulationError(failure);
    // A response without traces must not be read as "nothing changes".
    const traced = response.transactions.filter(({ callTrace }) => callTrace);
    // With two later calls, three traced results are needed.
    if (traced.length !== countCalls(request)) throw new SimulationInvalidResponseError();

    const events = getEvents(response);
    projectLogger('Parsed events', events);
    const nativeBalanceChange = await getNativeBalanceChange(request, response);
    // If this throws, the coin change found above is dropped as well: the catch returns no partial
    // changes beside an error.
    const tokenBalanceChanges = await getTokenBalanceChanges(request, events);
    const ownAddresses = getOwnAddresses(request.messenger);
    // Uses the logs of the first run alone. The losses of other accounts are not checked by
    // balance queries.
    const takenTokens = getTakenTokens(events, { sender: request.txParams.from, ownAddresses });
    // `gasUsed` belongs to the first transaction and leaves out the later calls.
    return {
      simulationData: { callTraceErrors, nativeBalanceChange, tokenBalanceChanges, takenTokens },
      gasUsed: result.gasUsed,
      simulationRevert,
    };
  } catch (error) {
    projectLogger('Failed to get balance changes', error);
    const { code, message } = normalizeTransactionError(toRevertedError(error));
    return { simulationData: { callTraceErrors, tokenBalanceChanges: [], error: { code, message } }, simulationRevert };
  }
}

/**
 * The calls of a batch are not counted, as they run inside the one transaction and have no result
 * of their own.
 */
const countCalls = ({ laterCalls = [] }: BalanceChangesRequest) => 1 + laterCalls.length;

/**
 * Looks for the text anywhere in the message, so "execution reverted: no" matches too. Other
 * errors pass through unchanged and keep their own code.
 */
function toRevertedError(error: unknown): unknown {
  const { message } = normalizeTransactionError(error);
  return REVERT_TEXTS.some((text) => message.toLowerCase().includes(text)) ? new SimulationRevertedError() : error;
}

async function getNativeBalanceChange(
  { txParams: { from }, messenger, networkClientId }: BalanceChangesRequest,
  response: SimulationResponse,
): Promise<BalanceChange | undefined> {
  const change = response.transactions.reduce((sum, { callTrace }) => sum + sumNativeTransfers(callTrace, from), 0n);
  if (change === 0n) return undefined;
  // Read only after the check for zero, which spares a network request when no coins move.
  const balance = BigInt((await getNativeBalance(from, messenger, networkClientId)).balanceRaw);
  // A sender without enough coins is simulated with a higher balance.
  const previous = balance + change < 0n ? -change : balance;
  // With a balance of 30 and a change of -100, the previous balance becomes 100 and the new one 0.
  // The difference stays at 100 and the new balance cannot fall below zero.
  return getSimulationBalanceChange(toHex(previous), toHex(previous + change));
}

/** Simulates the transaction between balance queries. A sender who cannot afford it gets the missing coins. */
export async function baseRequest({
  request: {
    chainId,
    txParams,
    nestedTransactions = [],
    laterCalls = [],
    blockTime,
    getSimulationConfig,
    messenger,
    networkClientId,
  },
  extra = {},
  before = [],
  after = [],
}: {
  request: BalanceChangesRequest;
  /**
   * Spread first into the request, so the fields that are set here win over it. Its state and
   * block overrides are merged instead.
   */
  extra?: Partial<SimulationRequest>;
  before?: SimulatedTransaction[];
  after?: SimulatedTransaction[];
}): Promise<SimulationResponse> {
  const { from, to, data, value, gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas, authorizationList } = txParams;
  // A `gasPrice` stands in for both fee fields when they are missing, so a price of 5 gives a
  // maximum fee and a priority fee of 5.
  const transaction: SimulatedTransaction = {
    authorizationList: authorizationList?.map(({ address }) => ({ address, from })),
    data,
    from,
    gas,
    maxFeePerGas: maxFeePerGas ?? gasPrice,
    maxPriorityFeePerGas: maxPriorityFeePerGas ?? gasPrice,
    to,
    value,
  };
  // Later calls carry no gas limit and no fee. Accordingly, only their values enter the required
  // balance.
  const later = laterCalls.map((call) => ({ from, to: call.to, data: call.data, value: call.value }));
  const requiredBalance = getRequiredBalance({ txParams, nestedTransactions: [...nestedTransactions, ...laterCalls] });
  projectLogger('Required balance', requiredBalance);
  const { balanceRaw } = await getNativeBalance(from, messenger, networkClientId);
  projectLogger('Current balance', balanceRaw);

  // A block time replaces the `time` of `extra` and keeps its other block overrides. The
  // comparison with undefined lets a time of 0 count, and the fraction of a second is cut off.
  const blockOverrides =
    blockTime === undefined ? extra.blockOverrides : { ...extra.blockOverrides, time: toHex(Math.floor(blockTime)) };
  // Sets the balance to the required total instead of adding the gap. Other overrides for the
  // sender, such as code, are kept.
  const overrides =
    BigInt(balanceRaw) >= requiredBalance
      ? extra.overrides
      : { ...extra.overrides, [from]: { ...extra.overrides?.[from], balance: toHex(requiredBalance) } };
  // `getChangesInContract` finds its results by position and depends on this order: queries
  // before, the transaction, later calls, queries after. As all run in sequence in one block, the
  // two groups of queries see the state on either side of the transaction.
  return simulateTransactions(chainId, {
    ...extra,
    getSimulationConfig,
    transactions: [...before, transaction, ...later, ...after],
    withGas: true,
    withDefaultBlockOverrides: true,
    ...(blockOverrides && { blockOverrides }),
    ...(overrides && { overrides }),
  });
}

/**
 * Adds the highest possible fee to all values sent. Gas 10 at a maximum of 2, a value of 100 and a
 * nested value of 5 give 125. `gasPrice` counts only without `maxFeePerGas`, and a missing field
 * counts as zero.
 */
export function getRequiredBalance({
  txParams: { gas, maxFeePerGas, gasPrice, value },
  nestedTransactions = [],
}: Pick<BalanceChangesRequest, 'txParams' | 'nestedTransactions'>): bigint {
  const feeWei = BigInt(gas ?? '0x0') * BigInt(maxFeePerGas ?? gasPrice ?? '0x0');
  const nestedValueWei = nestedTransactions.reduce((sum, nested) => sum + BigInt(nested.value ?? '0x0'), 0n);
  return feeWei + BigInt(value ?? '0x0') + nestedValueWei;
}

const BALANCE_ABI = parseAbi(['function balanceOf(address owner) view returns (uint256)']);
const BALANCE_OF_ID_ABI = parseAbi(['function balanceOf(address owner, uint256 id) view returns (uint256)']);
const OWNER_ABI = parseAbi(['function ownerOf(uint256 tokenId) view returns (address)']);

/**
 * Each contract costs one more simulation of the transaction, and these run in parallel, so this
 * also limits the number of simultaneous requests.
 */
const MOST_CONTRACTS = 32;
/**
 * Applies to the queries after the transaction. Those before it are at most as many, so one
 * request holds up to 1,000 queries.
 */
const MOST_BALANCES_IN_CONTRACT = 500;
/** Tokens that count in shares round, rebase when they are called, or return part of their fee. */
const LEEWAY_PERCENT = 5n;

type BalanceKey = { address: Hex; standard: SimulationTokenStandard; id?: Hex };
/**
 * A map compares object keys by identity. The same key object therefore has to go into both maps,
 * or the balance before could not be found for the one after.
 */
type BalanceQueries = Map<BalanceKey, SimulatedTransaction>;

/** The balances to read before and after the transaction, each once. */
export function getTokenBalanceTransactions(
  { txParams: { from } }: BalanceChangesRequest,
  events: TokenEvent[],
): { before: BalanceQueries; after: BalanceQueries } {
  const before: BalanceQueries = new Map();
  const after: BalanceQueries = new Map();
  const seen = new Set<string>();
  const userEvents = events.filter(({ args }) => isSameHex(args.from, from) || isSameHex(args.to, from));
  projectLogger('Filtered user events', userEvents);

  for (const event of userEvents) {
    const { contractAddress: address, tokenStandard: standard } = event;
    const tokenIds = getEventTokenIds(event);
    projectLogger('Extracted token IDs', tokenIds);
    for (const id of tokenIds) {
      const key: BalanceKey = { address, standard, ...(id && { id }) };
      // Text makes equal keys comparable, and lower case lets two spellings of one address count
      // as the same contract.
      const serializedKey = JSON.stringify(key).toLowerCase();
      if (seen.has(serializedKey)) {
        projectLogger('Ignoring additional event with same contract and token ID', key);
        continue;
      }
      seen.add(serializedKey);
      const query = { from, to: address, data: getBalanceTransactionData(standard, from, id) };
      after.set(key, query);
      // The first event of a key decides. An item that is minted and then moved on gets no query
      // before, since `ownerOf` would find no owner yet.
      if (!isMintedItem(event)) before.set(key, query);
    }
  }
  return { before, after };
}

/** A newly minted item had no owner before. */
function isMintedItem({ tokenStandard, args }: TokenEvent): boolean {
  return tokenStandard === SimulationTokenStandard.erc721 && args.from === zeroAddress;
}

/**
 * A balance query runs the token's code, which can move other tokens. So each contract is queried in its own
 * simulation, where it can falsify only its own balance.
 */
export async function getTokenBalanceChanges(
  request: BalanceChangesRequest,
  events: TokenEvent[],
): Promise<TokenBalanceChange[]> {
  const { from } = request.txParams;
  const eventsByContract = new Map<string, TokenEvent[]>();
  for (const event of events.filter(({ args }) => isSameHex(args.from, from) || isSameHex(args.to, from))) {
    // Grouping by the lower-case address gives a contract one simulation however its address is
    // spelled. The map keeps the order of first appearance, which becomes the order of the
    // reported changes.
    const address = event.contractAddress.toLowerCase();
    if (!eventsByContract.has(address)) eventsByContract.set(address, []);
    eventsByContract.get(address)?.push(event);
  }
  // Some tokens emit no log for a transfer.
  const silent = getSilentPayment(request.txParams);
  // Added only when the contract logged no move of the sender's, because real events carry amounts
  // and this one does not.
  if (silent && !eventsByContract.has(silent.contractAddress)) eventsByContract.set(silent.contractAddress, [silent]);
  if (eventsByContract.size > MOST_CONTRACTS) throw new SimulationError('Too many tokens move');
  // Keeps the order of the contracts. One contract that fails rejects the whole list, so a partial
  // list is not returned.
  const changes = await Promise.all([...eventsByContract.values()].map((own) => getChangesInContract(request, own)));
  return changes.flat();
}

/** Returns a token payment as an event without an amount. */
function getSilentPayment({ data, from, to }: TransactionParams): TokenEvent | undefined {
  if (!to || parseStandardTokenTransactionData(data)?.name !== 'transfer') return undefined;
  // `from` lets the event pass the filter for the sender's events. The zero value makes the logged
  // change 0, so a loss is taken from the measured balances alone, while a gain counts as
  // unlogged.
  const args = { from, value: '0x0' } as const;
  return {
    contractAddress: to.toLowerCase() as Hex,
    tokenStandard: SimulationTokenStandard.erc20,
    name: 'Transfer',
    args,
  };
}

async function getChangesInContract(
  request: BalanceChangesRequest,
  events: TokenEvent[],
): Promise<TokenBalanceChange[]> {
  const { from } = request.txParams;
  const { before, after } = getTokenBalanceTransactions(request, events);
  projectLogger('Generated balance transactions', [...after.keys()]);
  if (after.size === 0) return [];
  if (after.size > MOST_BALANCES_IN_CONTRACT) throw new SimulationError('Too many tokens move');

  const response = await baseRequest({ request, before: [...before.values()], after: [...after.values()] });
  projectLogger('Balance simulation response', response);
  const results = response.transactions;
  // With two queries before and one later call, the transaction and that call are at 2 and 3, and
  // the queries after start at index 4.
  const firstAfter = before.size + countCalls(request);
  // Results are matched by position, so one missing entry would assign balances to the wrong
  // token.
  if (results.length !== firstAfter + after.size) throw new SimulationInvalidResponseError();

  // Balances that were read around a failed transaction say nothing about it.
  const failure = results.slice(before.size, firstAfter).find(({ error }) => error)?.error;
  // Only the transaction and the later calls are checked here. An error of a query is left to the
  // decoding, where it can mean that an item was burned.
  if (failure) throw new SimulationError(failure);

  const previousResults = new Map([...before.keys()].map((key, index) => [key, results[index]!]));
  return [...after.keys()].flatMap((key, index) => {
    const previousResult = previousResults.get(key);
    // Without a query before, the item was newly minted and the sender held none.
    const previous = previousResult ? getAmountFromBalanceTransactionResult(from, key, previousResult) : '0x0';
    const next = getAmountFromBalanceTransactionResult(from, key, results[firstAfter + index]!);
    const logged = getBestLoggedChange(events, { owner: from, id: key.id });
    // A contract can detect the simulation with balance queries and show a false gain there. So a gain that the logs
    // lack is never shown, and a large one makes the whole simulation fail.
    const unlogged = BigInt(next) - BigInt(previous) - logged;
    // The logged change is a net amount, so large moves in and out that cancel each other do not
    // raise the tolerance. Before 10,000 and a logged loss of 5,000 give 15,000, of which 5
    // percent are 750.
    const involved = BigInt(previous) + (logged < 0n ? -logged : logged);
    // The division rounds down: with 10 tokens involved the tolerance is 0 and an unlogged gain of
    // 1 already fails. An unlogged loss is negative and passes.
    if (unlogged > (involved * LEEWAY_PERCENT) / 100n) {
      throw new SimulationError(`The balance of token ${key.address} contradicts its logs`);
    }
    // A small unlogged gain is moved into the previous balance. From 1,000 to 1,130 with 100
    // logged, 30 are unlogged, and the change is shown as 1,030 to 1,130. An unlogged loss leaves
    // the previous balance alone and so appears in full.
    const change = getSimulationBalanceChange(unlogged > 0n ? toHex(BigInt(previous) + unlogged) : previous, next);
    return change ? [{ ...key, ...change }] : [];
  });
}

/**
 * The answer is an owner for an item and an amount otherwise, which
 * `getAmountFromBalanceTransactionResult` has to decode to match. An `ownerOf` query does not use
 * the owner given here; the comparison follows after decoding.
 */
export function getBalanceTransactionData(standard: SimulationTokenStandard, owner: Hex, tokenId?: Hex): Hex {
  const id = BigInt(tokenId ?? '0x0');
  switch (standard) {
    case SimulationTokenStandard.erc721:
      return encodeFunctionData({ abi: OWNER_ABI, args: [id] });
    case SimulationTokenStandard.erc1155:
      return encodeFunctionData({ abi: BALANCE_OF_ID_ABI, args: [owner, id] });
    default:
      return encodeFunctionData({ abi: BALANCE_ABI, args: [owner] });
  }
}

export function getAmountFromBalanceTransactionResult(owner: Hex, token: BalanceKey, result: SimulationResult): Hex {
  const isItem = token.standard === SimulationTokenStandard.erc721;
  // A burned item has no owner, and the query for it reverts.
  if (isItem && result.error) return '0x0';
  // A missing answer becomes empty data, which cannot be decoded and throws. It is not mistaken
  // for a balance of zero.
  const data = result.return ?? '0x';
  try {
    if (isItem) return isSameHex(decodeFunctionResult({ abi: OWNER_ABI, data }), owner) ? '0x1' : '0x0';
    // Also decodes `balanceOf` with an id, since both forms return a single uint256.
    return toHex(decodeFunctionResult({ abi: BALANCE_ABI, data }));
  } catch (error) {
    projectLogger('Failed to decode balance transaction', { token, error });
    throw new SimulationError(`Failed to decode balance transaction for token ${token.address}: ${String(error)}`);
  }
}

/**
 * `addition` raises only the new balance: 100 before, 90 after and an addition of 10 give no
 * change. The difference is stored without a sign, so 20 to 15 becomes 5 with `isDecrease` set.
 */
export function getSimulationBalanceChange(previous: Hex, next: Hex, addition = 0n): BalanceChange | undefined {
  const previousBalance = BigInt(previous);
  const newBalance = BigInt(next) + addition;
  const difference = newBalance - previousBalance;
  if (difference === 0n) {
    projectLogger('Balance change is zero');
    return undefined;
  }
  const isDecrease = difference < 0n;
  return {
    previousBalance: toHex(previousBalance),
    newBalance: toHex(newBalance),
    difference: toHex(isDecrease ? -difference : difference),
    isDecrease,
  };
}
