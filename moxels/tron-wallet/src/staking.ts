/*
 * Stakes coins, votes with them, unstakes, and claims unstaked coins or rewards. Each transaction
 * is built on a freshly fetched block, priced against the coins that are still free, and then
 * handed to the core for the user's confirmation. Expected failures are thrown as a `Refusal` and
 * become a result in `answer`. Amounts are bigints in the coin's smallest unit, while votes count
 * whole coins. Staking has to wait for its receipt before it votes, because the vote reads the
 * stake back from the node.
 */
import {
  type ChainAccount,
  type CoreTools,
  say as coreSay,
  describe,
  type Plan,
  Refusal,
  toFigure,
} from '@nembra/chain-moxel';
import { isTronAddress, type Json, toTokenMinimalUnit } from '@nembra/primitives';
import type { Account, Node } from './node';
import { findOpen, priceBandwidth } from './planPayment';
import { say } from './texts';
import { coin } from './tokens';
import { CONTRACT, countBytes, type Resource, type Vote, writeClaim, writeStake, writeVotes } from './transactions';
import { waitForReceipt } from './waitForReceipt';

type StakingParams = {
  accountId: string;
  /** In whole coins. */
  amount: string;
  resource: Resource;
  /** The witness that gets the unused votes. */
  witness: string;
};

const ONE_COIN = 10n ** BigInt(coin.decimals);
const DAY_MS = 86_400_000;
/** The network's limit of witnesses in one vote. */
const MOST_WITNESSES = 30;

/** The amount that can be claimed at a time. */
export const sumReady = (unstaking: Account['unstaking'], now: number): bigint =>
  unstaking.reduce((sum, { amount, readyAt }) => (readyAt <= now ? sum + amount : sum), 0n);

/**
 * The wallet's staking methods. Each returns the same result as a payment, and asks the user to confirm every
 * transaction.
 */
export function createStakingMethods(node: Node) {
  // Wraps a method so that its errors become a refused result instead of a rejected promise. A
  // `Refusal` keeps its code and message; anything else, such as a failed request, is reported as
  // unavailable. The params are only cast, so each method has to check the values it relies on.
  const answer =
    (run: (params: never, core: CoreTools) => Promise<Json>) =>
    async (params: Json, core: CoreTools): Promise<Json> => {
      try {
        return await run(params as never, core);
      } catch (error) {
        const isRefused = error instanceof Refusal;
        const code = isRefused ? error.code : 'unavailable';
        const message = isRefused ? error.message : coreSay('unavailable', { chain: 'Tron' });
        return { status: 'refused', errors: [{ code, message }] };
      }
    };

  const vote = async ({ accountId, witness }: StakingParams, core: CoreTools): Promise<Json> => {
    const account = await core.getAccount(accountId);
    if (!isTronAddress(witness)) throw new Refusal('invalid-address', coreSay('invalidAddress', { chain: 'Tron' }));
    const { staked, votes: given } = await node.fetchAccount(account.address);
    // Tested before the free votes, so that an account with less than one whole coin staked is
    // told about the minimum and not that all its votes are used.
    if (staked.energy + staked.bandwidth < ONE_COIN) throw new Refusal('too-small', say('leastStake'));
    const count = countFreeVotes({ staked, votes: given });
    if (count <= 0n) throw new Refusal('invalid', say('allVoted'));
    const favoured = chooseWitness(given, witness);
    const votes = addVote(given, { witness: favoured, count });
    // Needs the complete list, earlier votes included, since the network drops every vote that is
    // missing from it.
    const unsigned = writeVotes({ owner: account.address, votes }, await node.fetchBlock());
    const plan: Plan = {
      ...(await price(node, core, account, unsigned)),
      type: 'stake:vote',
      details: [
        { label: say('witness'), value: favoured },
        { label: say('votes'), value: `${count}` },
        ...given.map((vote) => ({ label: say('keepsVotes', { votes: `${vote.count}` }), value: vote.witness })),
      ],
    };
    return send(core, account, plan, say('vote'));
  };

  return {
    /** Stakes coins and then votes with them, since only votes earn rewards. */
    stakeTrx: answer(async (params: StakingParams, core) => {
      const { accountId, resource } = params;
      const account = await core.getAccount(accountId);
      const amount = readAmount(params.amount);
      if (amount < ONE_COIN) throw new Refusal('too-small', say('leastStake'));
      const block = await node.fetchBlock();
      const unsigned = writeStake(CONTRACT.stake, { owner: account.address, amount, resource }, block);
      // Passing the amount makes `price` check that the balance covers the stake and also leaves
      // enough for the vote that follows.
      const plan = await price(node, core, account, unsigned, amount);
      const gives = { label: say('gives'), value: say(resource === 'energy' ? 'energy' : 'bandwidth') };
      const sends = [{ asset: coin, amount }];
      const staked = await core.confirmAndSend(
        account,
        { ...plan, sends, type: 'stake:deposit', details: [gives] },
        say('stake'),
      );
      if (!staked) return { status: 'declined' };
      // From here on the stake has been sent, so the later results keep this status and id
      // whatever happens to the vote.
      const submitted = { status: 'submitted', transactionId: staked.id };
      // The network counts the new votes once the stake is in a block.
      const receipt = await waitForReceipt(node, staked.id);
      // Without a successful receipt the vote is not tried, as the node may not count the new
      // stake yet.
      if (!receipt || receipt.hasFailed) return { ...submitted, hasVoted: false };
      // Goes through `answer` so that a refused vote comes back as a result. If it threw, the
      // outer `answer` would report the whole call as refused although the coins are already
      // staked.
      const voted = (await answer(vote as never)(params, core)) as { status: string };
      return { ...submitted, hasVoted: voted.status === 'submitted' };
    }),

    voteTrx: answer(vote),

    /** Whether the stake has unused votes, for example because the app was closed after staking. */
    async lacksVotes(params: Json, core: CoreTools): Promise<Json> {
      const { id, address } = await core.getAccount((params as StakingParams).accountId);
      // The vote may be pending.
      if ((await core.getPending(id)).length > 0) return { lacksVotes: false };
      // Can be negative when more votes are given than the stake now covers, so it is compared
      // with zero and not tested for being non-zero.
      return { lacksVotes: countFreeVotes(await node.fetchAccount(address)) > 0n };
    },

    /** Starts to unstake coins. If both kinds of stake are needed, each takes its own transaction. */
    unstakeTrx: answer(async (params: StakingParams, core) => {
      const account = await core.getAccount(params.accountId);
      const amount = readAmount(params.amount);
      const { staked } = await node.fetchAccount(account.address);
      // `splitStake` relies on this check: without it, the second part could exceed the stake for
      // bandwidth.
      if (amount > staked.energy + staked.bandwidth) throw new Refusal('insufficient-balance', say('notStaked'));
      let last: Json = { status: 'declined' };
      for (const part of splitStake(amount, staked)) {
        // Fetched anew for each part, because the user may take a while to confirm the first and a
        // transaction's lifetime counts from its block.
        const block = await node.fetchBlock();
        const unsigned = writeStake(CONTRACT.unstake, { owner: account.address, ...part }, block);
        const plan: Plan = {
          ...(await price(node, core, account, unsigned)),
          releases: [{ asset: coin, amount: part.amount, address: account.address }],
          type: 'stake:withdraw',
          details: [
            { label: say('amount'), value: describe(coin, part.amount) },
            { label: say('waits'), value: say('inDays') },
          ],
        };
        const answered = await send(core, account, plan, say('unstake'));
        // Stops at the first part that is not submitted. If that is the second, the result of the
        // first is returned, since that one was sent.
        if ((answered as { status: string }).status !== 'submitted') return last;
        last = answered;
      }
      return last;
    }),

    claimUnstakedTrx: answer(async ({ accountId }: StakingParams, core) => {
      const account = await core.getAccount(accountId);
      const [{ unstaking }, block] = await Promise.all([node.fetchAccount(account.address), node.fetchBlock()]);
      // Compares with the block's time, as the phone's clock may be wrong.
      const amount = sumReady(unstaking, block.timestamp);
      if (amount === 0n) throw new Refusal('invalid', say('nothingToClaim'));
      const plan = await price(node, core, account, writeClaim(CONTRACT.claim, account.address, block));
      return send(core, account, { ...plan, receives: [{ asset: coin, amount }], type: 'stake:claim' }, say('claim'));
    }),

    claimTrxRewards: answer(async ({ accountId }: StakingParams, core) => {
      const account = await core.getAccount(accountId);
      const [amount, { claimedAt }, block] = await Promise.all([
        node.fetchRewards(account.address),
        node.fetchAccount(account.address),
        node.fetchBlock(),
      ]);
      if (amount === 0n) throw new Refusal('invalid', say('nothingToClaim'));
      // A claim made 23 hours before the newest block is refused; one made exactly 24 hours before
      // it passes.
      if (block.timestamp - claimedAt < DAY_MS) throw new Refusal('invalid', say('claimedToday'));
      const plan = await price(node, core, account, writeClaim(CONTRACT.claimRewards, account.address, block));
      return send(
        core,
        account,
        { ...plan, receives: [{ asset: coin, amount }], type: 'receive' },
        say('claimRewards'),
      );
    }),
  };
}

/**
 * One vote for each whole coin of both stakes together, less the votes already given. The division
 * rounds down: 4.5 coins for energy and 3 for bandwidth make 7 votes, and with 3 given, 4 are
 * free.
 */
const countFreeVotes = ({ staked, votes }: Pick<Account, 'staked' | 'votes'>): bigint =>
  votes.reduce((free, { count }) => free - count, (staked.energy + staked.bandwidth) / ONE_COIN);

/** When the maximum number of witnesses is reached, the one with the most votes gets the new votes too. */
function chooseWitness(given: readonly Vote[], witness: string): string {
  if (given.length < MOST_WITNESSES || given.some((vote) => vote.witness === witness)) return witness;
  // On a tie the earlier entry wins, as only a higher count replaces it.
  return given.reduce((most, vote) => (vote.count > most.count ? vote : most)).witness;
}

/** Adds votes; the existing ones stay. */
function addVote(given: readonly Vote[], { witness, count }: Vote): Vote[] {
  const before = given.find((vote) => vote.witness === witness)?.count ?? 0n;
  // Each witness stays listed once. Adding 4 votes for A to A: 3, B: 2 gives B: 2, A: 7.
  return [...given.filter((vote) => vote.witness !== witness), { witness, count: before + count }];
}

async function send(core: CoreTools, account: ChainAccount, plan: Plan, title: string): Promise<Json> {
  const sent = await core.confirmAndSend(account, plan, title);
  return sent ? { status: 'submitted', transactionId: sent.id } : { status: 'declined' };
}

/** Throws when the account cannot pay the fee. After staking, enough must be left for the vote. */
async function price(node: Node, core: CoreTools, account: ChainAccount, unsigned: string, staked = 0n): Promise<Plan> {
  const [{ coins }, resources, prices, pending] = await Promise.all([
    node.fetchAccount(account.address),
    node.fetchResources(account.address),
    node.fetchPrices(),
    core.getPending(account.id),
  ]);
  const open = await findOpen(node, coin, pending);
  const fee = priceBandwidth({ unsigned, resources, prices, open });
  // Sets aside the full byte price of two transactions of this size, for the stake and the vote,
  // without counting on free bandwidth. With 300 bytes at a price of 1,000 that is 600,000. It is
  // zero when nothing is staked.
  const kept = staked > 0n ? BigInt(countBytes(unsigned)) * prices.byte * 2n : 0n;
  const free = coins - open.coins;
  // Comes before the fee check, so that a stake above the balance is not reported as a missing
  // fee. The displayed balance never drops below zero, even if `open.coins` exceeds the coins.
  if (staked > free) {
    const balance = toFigure(coin, free > 0n ? free : 0n);
    throw new Refusal('insufficient-balance', coreSay('insufficientBalance', { balance, symbol: coin.symbol }));
  }
  // Uses the larger of the two and not their sum, as `kept` already includes this transaction.
  // With 105 free, a stake of 100, a fee of 2 and 6 kept, 106 is more than 105 and the call is
  // refused.
  if (staked + (kept > fee ? kept : fee) > free) {
    const needed = toFigure(coin, kept > fee ? kept : fee);
    throw new Refusal('insufficient-for-fee', coreSay('insufficientForFee', { fee: needed, symbol: coin.symbol }));
  }
  // Callers spread this plan and add their own type, details and movements of coins.
  return { unsigned, sends: [], fee };
}

function readAmount(text: string): bigint {
  try {
    const amount = toTokenMinimalUnit(text, coin.decimals);
    // Zero and negative amounts fall through to the same refusal as text that cannot be parsed.
    if (amount > 0n) return amount;
  } catch {
    // The error is thrown below.
  }
  throw new Refusal('invalid', coreSay('amountInvalid'));
}

/** Takes the amount from one kind of stake, if either is large enough. */
function splitStake(amount: bigint, staked: Account['staked']): { resource: Resource; amount: bigint }[] {
  // Energy is tried first, so it is used when both stakes are large enough.
  const whole = (['energy', 'bandwidth'] as const).find((resource) => staked[resource] >= amount);
  if (whole) return [{ resource: whole, amount }];
  // Uses up the stake for energy and takes the rest from bandwidth: 10 from stakes of 8 and 5
  // becomes 8 and 2. As neither covers the amount alone but both together do, no part is zero.
  return [
    { resource: 'energy', amount: staked.energy },
    { resource: 'bandwidth', amount: amount - staked.energy },
  ];
}
