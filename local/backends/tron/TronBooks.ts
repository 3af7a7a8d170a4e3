/*
 * Simulates the ledger of a Tron network: coins, tokens, staking, votes and the resources that pay
 * for transactions. A transaction is validated and priced first; then it moves coins, changes a
 * stake or calls a contract. Steps that can still fail work on a copy, which is taken over only on
 * success, so a refusal leaves no trace while a failed contract call still costs its fees. Coin
 * amounts are bigints in the smallest unit, and resource use is stored with a time from which it
 * recovers. Callers pass in the current time, so the result does not depend on the system clock.
 */
import { decodeFunctionData, encodeErrorResult, encodeFunctionResult, erc20Abi, type Hex, parseAbi } from 'viem';
import type { TronTransaction } from './readTransaction';
import { isWitness } from './witnesses';

const DAY_MS = 86_400_000;
/**
 * The number of smallest units in one coin. Balances, stakes and fees are all counted in these
 * units.
 */
export const SUN = 1_000_000n;
export const FREE_BANDWIDTH = 600;
/** The daily resources for each staked coin. */
export const PER_STAKED_COIN = { energy: 10, bandwidth: 1 };
/**
 * In the smallest unit. A transaction of 300 bytes without bandwidth costs 300 × 1000 = 300,000,
 * which is 0.3 coins.
 */
export const PRICES = { byte: 1000n, energy: 100n, openAccount: SUN, openAccountBandwidth: SUN / 10n, memo: SUN };
const ENERGY = { firstReceipt: 130_285, transfer: 64_285, approve: 99_764, read: 541, revert: 4_000 };

/** A contract that pays one coin for every four approved dollars. */
export const EXCHANGE = `41${'e5'.repeat(20)}`;
const EXCHANGE_ABI = parseAbi(['function sell(address token, uint256 amount)']);

/**
 * The amount used as of the time "at". It is stale as soon as time passes, so read it through
 * usedNow.
 */
type Usage = { used: number; at: number };
type Account = {
  balance: bigint;
  createdAt: number;
  staked: { energy: bigint; bandwidth: bigint };
  unstaking: { resource: 'energy' | 'bandwidth'; amount: bigint; readyAt: number }[];
  /** `since` is the time from which their earnings are not yet in `rewards`. */
  votes: { given: { witness: string; count: bigint }[]; since: number };
  rewards: bigint;
  /**
   * Starts at 0, meaning never claimed, so that with a real clock the first claim passes the
   * 24-hour rule.
   */
  claimedAt: number;
  usage: { free: Usage; energy: Usage; bandwidth: Usage };
};
export type TronToken = {
  name: string;
  symbol: string;
  decimals: number;
  balances: Map<string, bigint>;
  /**
   * Keyed by "owner,spender", both as lowercase hex that starts with 41.
   */
  allowances: Map<string, bigint>;
  /** Whether the contract answers every call with nothing. */
  isSilent?: boolean;
};
export type Outcome = {
  /** "SUCCESS" or the contract's error. The fee is charged in both cases. */
  result: 'SUCCESS' | 'REVERT' | 'OUT_OF_ENERGY';
  /**
   * Bandwidth and energy taken from the account's own allowance. What was paid in coins appears in
   * netFee and energyFee instead.
   */
  netUsage: number;
  netFee: bigint;
  energyUsage: number;
  energyFee: bigint;
  /**
   * The total charge. It can exceed netFee plus energyFee, since the memo and the opening of an
   * account are counted only here.
   */
  fee: bigint;
  transfer?: { token: string; from: string; to: string; value: bigint };
  /** The unstaked coins or the rewards that were claimed. */
  claimed?: { coins?: bigint; rewards?: bigint };
};

/** Thrown when the node refuses a transaction. */
export class TronRefusal extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** Balances and fees on Tron. Addresses are in hex. */
export class TronBooks {
  readonly accounts = new Map<string, Account>();
  readonly tokens = new Map<string, TronToken>();

  /**
   * A deep copy, so calls run on it cannot reach the balances of the original.
   */
  copy(): TronBooks {
    const copy = new TronBooks();
    for (const [address, account] of this.accounts) copy.accounts.set(address, structuredClone(account));
    for (const [address, token] of this.tokens) copy.tokens.set(address, structuredClone(token));
    return copy;
  }

  /**
   * Returns an existing account untouched; the time matters only for a new one.
   */
  open(address: string, now: number): Account {
    const known = this.accounts.get(address);
    if (known) return known;
    const unused = () => ({ used: 0, at: now });
    const opened = {
      balance: 0n,
      createdAt: now,
      staked: { energy: 0n, bandwidth: 0n },
      unstaking: [],
      votes: { given: [], since: now },
      rewards: 0n,
      claimedAt: 0,
      usage: { free: unused(), energy: unused(), bandwidth: unused() },
    };
    this.accounts.set(address, opened);
    return opened;
  }

  /** The remaining and total amount of each resource. */
  resourcesOf(account: Account, now: number) {
    // Only whole coins count, because the bigint division rounds down: a stake of 1.9 coins gives
    // 10 energy, like a stake of 1.
    const limits = {
      free: FREE_BANDWIDTH,
      energy: Number(account.staked.energy / SUN) * PER_STAKED_COIN.energy,
      bandwidth: Number(account.staked.bandwidth / SUN) * PER_STAKED_COIN.bandwidth,
    };
    const describe = (kind: keyof typeof limits) => {
      // Unstaking can push the limit below what was already used. The cap keeps "left" from going
      // negative.
      const used = Math.min(usedNow(account.usage[kind], now), limits[kind]);
      return { limit: limits[kind], used, left: limits[kind] - used };
    };
    return { free: describe('free'), energy: describe('energy'), bandwidth: describe('bandwidth') };
  }

  /** Executes a transaction. A refused one changes nothing. */
  execute(transaction: TronTransaction, now: number): Outcome {
    const { type, value, rawData } = transaction;
    const owner = String(value.owner_address).toLowerCase();
    const account = this.accounts.get(owner);
    if (!account) throw new TronRefusal('CONTRACT_VALIDATE_ERROR', `Contract validate error : account does not exist`);
    const sent = BigInt((type === 'TransferContract' ? value.amount : value.call_value) ?? 0);
    const to = String(value.to_address ?? '').toLowerCase();
    // Must be determined before the transfer, as the recipient is opened on the way and would then
    // look known.
    const opensAccount = type === 'TransferContract' && !this.accounts.has(to);
    // This only sets the price. The bandwidth is taken later by use(), once nothing can refuse the
    // transaction any more.
    const bandwidth = this.#priceBandwidth(account, { bytes: transaction.bytes, opensAccount, now });
    const memoFee = rawData.data ? PRICES.memo : 0n;
    bandwidth.fee += memoFee;
    if (account.balance < bandwidth.fee)
      throw new TronRefusal('BANDWITH_ERROR', 'Account resource insufficient error.');

    // The memo fee was added to bandwidth.fee for the balance check. It is taken out again so that
    // netFee covers the bytes alone.
    const spent = { netUsage: bandwidth.usage, netFee: bandwidth.fee - memoFee, energyUsage: 0, energyFee: 0n };
    if (type === 'TransferContract') {
      const openingFee = opensAccount ? PRICES.openAccount : 0n;
      const refuse = (reason: string) => {
        throw new TronRefusal('CONTRACT_VALIDATE_ERROR', `Contract validate error : ${reason}`);
      };
      if (to === owner) refuse('Cannot transfer TRX to yourself.');
      if (sent <= 0n) refuse('Amount must be greater than 0.');
      // The amount, the network fee and the opening fee must all be covered. Sending 5 coins to a
      // new address without staked bandwidth needs 5 + 1 + 0.1 = 6.1 coins.
      if (account.balance < bandwidth.fee + sent + openingFee) {
        refuse('Validate TransferContract error, balance is not sufficient.');
      }
      bandwidth.use();
      account.balance -= bandwidth.fee + sent + openingFee;
      this.open(to, now).balance += sent;
      return { result: 'SUCCESS', ...spent, fee: bandwidth.fee + openingFee };
    }

    if (type !== 'TriggerSmartContract') {
      // changeStake throws in the middle of its work when it refuses. On a copy, the half-done
      // changes are simply dropped.
      const draft = structuredClone(account);
      // The fee comes off first, so the coins that pay it cannot be staked as well.
      draft.balance -= bandwidth.fee;
      const claimed = changeStake(draft, transaction, now);
      bandwidth.use();
      // The copy was made before use() recorded the bandwidth on the real account. Without keeping
      // the real usage, this would overwrite it with the old value.
      Object.assign(account, draft, { usage: account.usage });
      return { result: 'SUCCESS', ...spent, fee: bandwidth.fee, claimed };
    }

    const contract = String(value.contract_address).toLowerCase();
    if (!this.tokens.has(contract) && contract !== EXCHANGE)
      throw new TronRefusal('CONTRACT_VALIDATE_ERROR', 'No contract or not a smart contract');
    if (sent > 0n) throw new TronRefusal('CONTRACT_VALIDATE_ERROR', 'This contract takes no coins');
    // From here on the transaction is accepted. Bandwidth is charged whatever the contract does.
    bandwidth.use();
    account.balance -= bandwidth.fee;
    // The call writes to token balances at once, so it runs on a copy that is thrown away if the
    // call reverts or runs out of energy.
    const draft = this.copy();
    const called = draft.call({ from: owner, contract, data: String(value.data) });
    const { left } = this.resourcesOf(account, now).energy;
    // The fee limit covers all energy, also the staked energy that costs no coins.
    const limit = Math.min(
      left + Number(account.balance / PRICES.energy),
      Math.floor((rawData.fee_limit ?? 0) / Number(PRICES.energy)),
    );
    // With no energy of its own, an account with a fee limit of 10,000,000 can use 100,000 energy.
    // A first receipt needs 130,285, so it fails and is charged for the full 100,000.
    const isPaid = called.energy <= limit;
    const energy = isPaid ? called.energy : limit;
    // Staked energy goes first and coins pay the rest: 64,285 energy with 50,000 left costs 14,285
    // × 100 = 1,428,500 units.
    const usage = Math.min(left, energy);
    const energyFee = BigInt(energy - usage) * PRICES.energy;
    use(account.usage.energy, usage, now);
    account.balance -= energyFee;
    const isDone = isPaid && !called.isReverted;
    if (isDone) {
      // Takes over the token objects of the copy. A reference to a token obtained before this call
      // is stale afterwards.
      for (const [address, token] of draft.tokens) this.tokens.set(address, token);
      account.balance += called.coins ?? 0n;
    }
    return {
      result: isDone ? 'SUCCESS' : isPaid ? 'REVERT' : 'OUT_OF_ENERGY',
      ...spent,
      energyUsage: usage,
      energyFee,
      fee: bandwidth.fee + energyFee,
      transfer: isDone ? called.transfer : undefined,
    };
  }

  /** Simulates a call to a token contract. */
  call({ from, contract, data }: { from: string; contract: string; data: string }): Called {
    // Transfers, approvals and sales change the books they are called on. To try one without
    // effect, call it on a copy, as execute does.
    if (contract === EXCHANGE) return this.#sell(from, data);
    const token = this.tokens.get(contract);
    // Encodes the reason as the standard Solidity Error(string). Results here have no 0x prefix,
    // hence the slice.
    const reverted = (reason: string): Called => ({
      energy: ENERGY.revert,
      isReverted: true,
      result: encodeErrorResult({ abi: ERROR_ABI, errorName: 'Error', args: [reason] }).slice(2),
    });
    if (!token) return reverted('no contract');
    if (token.isSilent) return { energy: ENERGY.read, result: '' };
    // The function name serves only to choose an encoding. Any uint256 can be answered as
    // balanceOf and any boolean as transfer, because the return types are the same.
    const answer = (functionName: 'balanceOf' | 'transfer', result: never, energy = ENERGY.read): Called => ({
      energy,
      result: encodeFunctionResult({ abi: erc20Abi, functionName, result }).slice(2),
    });
    // Decoded calls hold addresses as 0x with 20 bytes, while the books use a 41 prefix: 0xAb…
    // becomes 41ab….
    const toKey = (address: string) => `41${address.slice(2).toLowerCase()}`;
    let read: ReturnType<typeof decodeCall>;
    try {
      // Decoding throws for a selector that the ERC-20 interface lacks. That is turned into a
      // revert, so it costs energy like other failed calls.
      read = decodeCall(`0x${data.toLowerCase()}`);
    } catch {
      return reverted('unknown method');
    }
    const move = (owner: string, to: string, value: bigint): Called => {
      const balance = token.balances.get(owner) ?? 0n;
      if (balance < value) return reverted('SafeMath: subtraction overflow');
      const received = token.balances.get(to) ?? 0n;
      token.balances.set(owner, balance - value);
      // Reads the balance again instead of using "received", for the case that owner and recipient
      // are the same. With 10 tokens, sending 4 to oneself gives 6 and then 10; the earlier value
      // would give 14.
      token.balances.set(to, (token.balances.get(to) ?? 0n) + value);
      // A recipient who held none of the token costs about twice the energy, so the choice must
      // rest on the balance before the transfer.
      const energy = received > 0n ? ENERGY.transfer : ENERGY.firstReceipt;
      return { ...answer('transfer', true as never, energy), transfer: { token: contract, from: owner, to, value } };
    };
    switch (read.functionName) {
      case 'name':
      case 'symbol':
        return {
          energy: ENERGY.read,
          result: encodeFunctionResult({
            abi: erc20Abi,
            functionName: 'symbol',
            result: token[read.functionName],
          }).slice(2),
        };
      case 'decimals':
        // The interface declares decimals as uint8, but the ABI pads it to a full word, so the
        // uint256 encoding is identical.
        return answer('balanceOf', BigInt(token.decimals) as never);
      case 'balanceOf':
        return answer('balanceOf', (token.balances.get(toKey(read.args[0])) ?? 0n) as never);
      case 'allowance':
        return answer('balanceOf', (token.allowances.get(read.args.map(toKey).join()) ?? 0n) as never);
      case 'transfer':
        return move(from, toKey(read.args[0]), read.args[1]);
      case 'approve':
        // Sets the allowance and does not add to it. Approving 0 therefore withdraws an earlier
        // approval.
        token.allowances.set(`${from},${toKey(read.args[0])}`, read.args[1]);
        return answer('transfer', true as never, ENERGY.approve);
      default:
        return reverted('unknown method');
    }
  }

  #sell(from: string, data: string): Called {
    const { args } = decodeFunctionData({ abi: EXCHANGE_ABI, data: `0x${data}` });
    const [token, value] = [`41${args[0].slice(2).toLowerCase()}`, args[1]];
    const { balances, allowances } = this.tokens.get(token)!;
    const [balance, allowance] = [balances.get(from) ?? 0n, allowances.get(`${from},${EXCHANGE}`) ?? 0n];
    // Both the balance and the approval must cover the amount. This is checked before the first
    // write, so a revert changes nothing.
    if (balance < value || allowance < value) return { energy: ENERGY.revert, isReverted: true, result: '' };
    balances.set(from, balance - value);
    balances.set(EXCHANGE, (balances.get(EXCHANGE) ?? 0n) + value);
    allowances.set(`${from},${EXCHANGE}`, allowance - value);
    // Token units and coin units are exchanged directly and rounded down. With a token of six
    // decimals, 4,000,000 units pay 1,000,000, which is one coin. The caller must credit these
    // coins, since only token balances change here.
    return {
      energy: ENERGY.firstReceipt,
      result: '',
      transfer: { token, from, to: EXCHANGE, value },
      coins: value / 4n,
    };
  }

  /** Pays for bandwidth from the first source that covers all of it: staked bandwidth, the daily free one, or coins. */
  #priceBandwidth(
    account: Account,
    { bytes, opensAccount, now }: { bytes: number; opensAccount: boolean; now: number },
  ) {
    const { free, bandwidth } = this.resourcesOf(account, now);
    const from = (kind: 'free' | 'bandwidth') => ({
      usage: bytes,
      fee: 0n,
      // Delayed on purpose: execute still has checks to make after pricing and calls this when
      // they have passed.
      use: () => use(account.usage[kind], bytes, now),
    });
    // One source has to cover the whole transaction. With 200 staked bandwidth and 250 bytes, the
    // staked part stays untouched.
    if (bandwidth.left >= bytes) return from('bandwidth');
    // Comes before the free bandwidth, which therefore never pays for opening an account. Without
    // enough staked bandwidth, that costs a flat 0.1 coins.
    if (opensAccount) return { usage: 0, fee: PRICES.openAccountBandwidth, use: () => undefined };
    if (free.left >= bytes) return from('free');
    return { usage: 0, fee: BigInt(bytes) * PRICES.byte, use: () => undefined };
  }
}

type Called = {
  energy: number;
  result: string;
  isReverted?: boolean;
  transfer?: Outcome['transfer'];
  /** The coins that the caller receives. */
  coins?: bigint;
};

const ERROR_ABI = [{ type: 'error', name: 'Error', inputs: [{ name: 'reason', type: 'string' }] }] as const;
const decodeCall = (data: Hex) => decodeFunctionData({ abi: erc20Abi, data });

/** The resource use that still counts: it recovers evenly within a day. */
const usedNow = ({ used, at }: Usage, now: number) => Math.max(0, Math.ceil(used * (1 - (now - at) / DAY_MS)));

function use(usage: Usage, amount: number, now: number): void {
  // The old use is reduced to what still counts before the new one is added. After 600 were used,
  // 100 more twelve hours later give 300 + 100 = 400, and recovery starts over from that sum.
  usage.used = usedNow(usage, now) + amount;
  usage.at = now;
}

const UNSTAKING_MS = 14 * DAY_MS;
/** The yearly earnings of a vote, in hundredths of a percent. */
const YEARLY_RATE = 462n;
const YEAR_MS = 365n * BigInt(DAY_MS);

/** The unclaimed voting rewards of an account. */
export function rewardsOf({ rewards, votes }: Account, now: number): bigint {
  // Multiplies before dividing, so that little is lost to rounding. 1000 votes held for a year
  // earn 1000 × 4.62% = 46.2 coins. This only reads; settleRewards stores the result.
  return rewards + (countVotes(votes.given) * SUN * YEARLY_RATE * BigInt(now - votes.since)) / (10_000n * YEAR_MS);
}

const countVotes = (given: Account['votes']['given']) => given.reduce((sum, { count }) => sum + count, 0n);

/** Executes staking, unstaking, voting and claiming. Throws where the network would refuse. */
function changeStake(account: Account, { type, value }: TronTransaction, now: number): Outcome['claimed'] {
  const refuse = (reason: string): never => {
    throw new TronRefusal('CONTRACT_VALIDATE_ERROR', `Contract validate error : ${reason}`);
  };
  // Anything but ENERGY, also a missing resource, means bandwidth.
  const resource = value.resource === 'ENERGY' ? 'energy' : 'bandwidth';
  const { staked } = account;
  // Must run before the votes change. The earnings since the last settlement are computed from the
  // present votes, so changing them first would apply the new count to past time.
  const settleRewards = () => {
    account.rewards = rewardsOf(account, now);
    account.votes.since = now;
  };
  // Adding to a stake leaves the votes as they are, so no settlement is needed here.
  if (type === 'FreezeBalanceV2Contract') {
    const amount = BigInt(value.frozen_balance ?? 0);
    if (amount < SUN) refuse('frozenBalance must be greater than or equal to 1 TRX');
    if (account.balance < amount) refuse('frozenBalance must be less than or equal to accountBalance');
    account.balance -= amount;
    staked[resource] += amount;
  } else if (type === 'UnfreezeBalanceV2Contract') {
    const amount = BigInt(value.unfreeze_balance ?? 0);
    if (amount <= 0n || staked[resource] < amount) refuse('Invalid unfreeze_balance');
    settleRewards();
    staked[resource] -= amount;
    // The coins leave the stake at once, along with their resources and voting power, but reach
    // the balance only through a later withdrawal after 14 days.
    account.unstaking.push({ resource, amount, readyAt: now + UNSTAKING_MS });
    const power = (staked.energy + staked.bandwidth) / SUN;
    const total = countVotes(account.votes.given);
    if (total > power) {
      // Shrinks the votes in proportion when the stake no longer carries them. With 6 and 4 votes
      // and a power of 5, 3 and 2 remain. Results are rounded down, and a vote that reaches 0 is
      // dropped.
      const shrunk = account.votes.given.map((vote) => ({ ...vote, count: (vote.count * power) / total }));
      account.votes.given = shrunk.filter(({ count }) => count > 0n);
    }
  } else if (type === 'VoteWitnessContract') {
    const votes = value.votes as unknown as { vote_address: string; vote_count: number }[];
    const given = votes.map((vote) => ({
      witness: String(vote.vote_address).toLowerCase(),
      count: BigInt(vote.vote_count),
    }));
    if (given.length === 0 || given.length > 30) refuse('VoteNumber must be between 1 and 30');
    if (!given.every(({ witness }) => isWitness(witness))) refuse('Witness does not exist');
    if (new Set(given.map(({ witness }) => witness)).size < given.length) refuse('A witness comes twice');
    if (given.some(({ count }) => count <= 0n)) refuse('vote count must be greater than 0');
    // One vote for each whole staked coin, with both resources counted together before rounding.
    if (countVotes(given) > (staked.energy + staked.bandwidth) / SUN) refuse('The total number of votes is too high');
    settleRewards();
    // Replaces the earlier votes altogether; it does not add to them.
    account.votes.given = given;
  } else if (type === 'WithdrawExpireUnfreezeContract') {
    // The waiting time is over at exactly readyAt. The filter below uses the opposite condition,
    // so no entry is paid twice or lost.
    const ready = account.unstaking.filter(({ readyAt }) => readyAt <= now);
    if (ready.length === 0) refuse('no unFreeze balance to withdraw');
    const coins = ready.reduce((sum, { amount }) => sum + amount, 0n);
    account.balance += coins;
    account.unstaking = account.unstaking.filter(({ readyAt }) => readyAt > now);
    return { coins };
  } else {
    // Any other transaction type ends up here as a claim of rewards. Settling first brings the
    // earnings up to now, so the check for zero sees the full amount.
    settleRewards();
    if (account.rewards === 0n) refuse('witnessAccount does not have any reward');
    if (now - account.claimedAt < DAY_MS) refuse('The last withdraw time is less than 24 hours');
    const { rewards } = account;
    account.balance += rewards;
    // The settlement has already moved "since" to now, so the paid earnings are not counted again.
    account.rewards = 0n;
    account.claimedAt = now;
    return { rewards };
  }
  return undefined;
}
