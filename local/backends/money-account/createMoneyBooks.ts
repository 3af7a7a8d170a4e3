/*
 * Works out what a money account holds, earned and spent from contract reads and Transfer logs
 * alone; it keeps no ledger of its own. Vault shares become money through the accountant's rate,
 * taken at the latest block for balances and at the transfer's own block for past movements.
 * Interest and card history both build on listMovements, which joins each log with the rate and
 * time of its block. The public reads other than readRate first check that the chain has started.
 */
import { type Address, type Hex, isAddressEqual, parseAbiItem, zeroAddress } from 'viem';
import { readContract } from '../../chain/contracts';
import { accountOf } from '../../chain/keys';
import { kusd, MONEY_CHAIN_ID, moneyContracts } from '../../chain/moneyPlaces';
import type { Surroundings } from '../backend';

const transferEvent = parseAbiItem('event Transfer(address indexed from, address indexed to, uint256 value)');
/**
 * Rates and shares count in millionths: 2_000_000 shares at a rate of 1_034_117 are worth
 * 2_068_234.
 */
const ONE_SHARE = 1_000_000n;

/** A transfer of shares with their value at that time, positive when the account received them. */
type Movement = { hash: Hex; time: number; shares: bigint; worth: bigint; other: Address };

/** Reads balances and transfers of money accounts from the blocks. */
export function createMoneyBooks(world: Surroundings) {
  // Looked up at each use and not at creation, because asking for the chain can start it.
  const chain = () => world.chain(MONEY_CHAIN_ID);
  // Past blocks don't change, so cache them.
  const blocks = new Map<bigint, Promise<{ rate: bigint; time: number }>>();

  // Without a block number this reads the latest state, so that result must not go into the cache
  // of past blocks.
  async function readRate(blockNumber?: bigint): Promise<bigint> {
    const { abi } = await readContract('money/MoneyAccountant');
    const question = { address: moneyContracts.accountant, abi, functionName: 'getRate', blockNumber } as const;
    return (await chain().readContract(question)) as bigint;
  }
  function readBlock(blockNumber: bigint) {
    const read = async () => {
      const [rate, { timestamp }] = await Promise.all([readRate(blockNumber), chain().getBlock({ blockNumber })]);
      // Blocks count seconds; milliseconds make the time comparable with `since`.
      return { rate, time: Number(timestamp) * 1000 };
    };
    const known = blocks.get(blockNumber) ?? read();
    // Keeps the promise and not its result, so transfers of one block that are read in parallel
    // share a single request.
    blocks.set(blockNumber, known);
    return known;
  }
  async function readTransfers(token: Address, account: Address) {
    // Filters on indexed arguments must all match, so "from or to" takes two queries.
    const wanted = { address: token, event: transferEvent, fromBlock: 0n } as const;
    const lists = await Promise.all([
      chain().getLogs({ ...wanted, args: { from: account } }),
      chain().getLogs({ ...wanted, args: { to: account } }),
    ]);
    // Oldest first, and by log index within a block, where the difference is 0. readInterest
    // depends on this order.
    return lists.flat().sort((a, b) => Number(a.blockNumber - b.blockNumber) || a.logIndex - b.logIndex);
  }
  const balanceOf = async (token: Address, account: Address) => {
    const { abi } = await readContract('Token');
    return (await chain().readContract({ address: token, abi, functionName: 'balanceOf', args: [account] })) as bigint;
  };

  async function listMovements(account: Address): Promise<Movement[]> {
    const logs = await readTransfers(moneyContracts.vault, account);
    return Promise.all(
      logs.map(async ({ args, blockNumber, transactionHash: hash }) => {
        const { from = zeroAddress, to = zeroAddress, value = 0n } = args;
        const { rate, time } = await readBlock(blockNumber);
        const isIn = isAddressEqual(to, account);
        const shares = isIn ? value : -value;
        // Division of bigints cuts towards zero: -500_000 shares at 1_034_117 are worth -517_058,
        // not -517_059.
        return { hash, time, shares, worth: (shares * rate) / ONE_SHARE, other: isIn ? from : to };
      }),
    );
  }

  return {
    async readBalance(account: Address): Promise<{ held: bigint; worth: bigint }> {
      // A chain that was never started has no balances; reading them would start it.
      if (!world.hasChainStarted(MONEY_CHAIN_ID)) return { held: 0n, worth: 0n };
      const [held, shares, rate] = await Promise.all([
        balanceOf(kusd.address, account),
        balanceOf(moneyContracts.vault, account),
        readRate(),
      ]);
      return { held, worth: (shares * rate) / ONE_SHARE };
    },

    /** The interest earned since a time. */
    async readInterest(account: Address, since: number): Promise<bigint> {
      if (!world.hasChainStarted(MONEY_CHAIN_ID)) return 0n;
      const movements = await listMovements(account);
      // Movements are in order of time, so these form the start of the list and
      // `slice(before.length)` below gives exactly the rest.
      const before = movements.filter(({ time }) => time < since);
      const sharesBefore = before.reduce((sum, { shares }) => sum + shares, 0n);
      // Without earlier shares there is no starting value, so the search is skipped. This also
      // covers a `since` of minus infinity.
      const rateBefore = sharesBefore > 0n ? await findRate(since) : 0n;
      const paidIn = movements.slice(before.length).reduce((sum, { worth }) => sum + worth, 0n);
      const shares = movements.reduce((sum, movement) => sum + movement.shares, 0n);
      // Value now, less the value at the start, less what was paid in since. With 1_000_000 shares
      // at a rate of 1_000_000, as many bought at 1_020_000 and a rate of 1_050_000 now, that is
      // 2_100_000 - 1_000_000 - 1_020_000 = 80_000.
      const earned = (shares * (await readRate())) / ONE_SHARE - (sharesBefore * rateBefore) / ONE_SHARE - paidIn;
      // A loss, after the rate fell, is reported as zero.
      return earned > 0n ? earned : 0n;
    },

    /** Card payments and cashback, the newest first. */
    async listCardMovements(account: Address) {
      if (!world.hasChainStarted(MONEY_CHAIN_ID)) return [];
      const issuer = accountOf('baanx').address;
      // A card payment is a transfer of vault shares to the issuer. Its worth is negative, so the
      // sign is turned for the answer.
      const purchases = (await listMovements(account))
        .filter(({ other, shares }) => shares < 0n && isAddressEqual(other, issuer))
        .map(({ hash, time, worth }) => ({ hash, time, kind: 'card', amount: `${-worth}` }));
      // Cashback arrives in the token itself and not in shares, so its amount needs no rate, only
      // the time of its block.
      const logs = await readTransfers(kusd.address, account);
      const given = logs.filter(({ args }) => args.from && isAddressEqual(args.from, issuer));
      const cashback = await Promise.all(
        given.map(async ({ args, blockNumber, transactionHash: hash }) => {
          const { time } = await readBlock(blockNumber);
          return { hash, time, kind: 'cashback', amount: `${args.value ?? 0n}` };
        }),
      );
      return [...purchases, ...cashback]
        .sort((a, b) => b.time - a.time)
        .map((movement) => ({
          ...movement,
          token: { symbol: kusd.symbol, decimals: kusd.decimals },
          chainId: `0x${MONEY_CHAIN_ID.toString(16)}`,
        }));
    },

    readRate,
  };

  /** The value of a share at the last block before a time. */
  async function findRate(time: number): Promise<bigint> {
    // Binary search: blocks after `high` are not before the time, and `low` is before it unless it
    // is still block 0.
    let [low, high] = [0n, await chain().getBlockNumber()];
    while (low < high) {
      // Rounds up so that the range shrinks: with low 4 and high 5, rounding down would test block
      // 4 again and again.
      const middle = (low + high + 1n) / 2n;
      if ((await readBlock(middle)).time < time) low = middle;
      else high = middle - 1n;
    }
    return readRate(low);
  }
}
