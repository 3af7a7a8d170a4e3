/*
 * Takes signed transactions, checks them, and sends them to a simulated chain at once, later or
 * not at all, as the scenario decides. A submission is parsed into a job, its nonces are compared
 * with the chain, and the scenario's `take` function then decides its fate; only a job that passes
 * both is stored under a new id. The stored jobs are the shared state: status queries read them,
 * and the commands release or abandon those that are held. The final status comes from the chain's
 * receipt if there is one, and from the job otherwise.
 */
import { randomUUID } from 'node:crypto';
import * as v from 'valibot';
import { type Hex, isHex, parseTransaction, recoverTransactionAddress, type TransactionSerialized } from 'viem';
import { keccak256, toHex } from 'viem/utils';
import { type Answer, type Backend, command, notFound, type Respond, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints, type Route, readList } from '../route';
import { collectLogs, simulateOnChain } from '../simulation/simulateOnChain';
import { createFeeDesk } from '../vigilo/FeeDesk';

/**
 * Both lists must have at least one entry. The code below relies on that when it reads the first
 * transaction of a job and the last variant of each form without a check.
 */
const SubmissionSchema = v.object({
  /** The transactions in order, each as variants with the same nonce. One variant is published. */
  transactions: v.pipe(v.array(v.pipe(v.array(v.custom<Hex>(isHex)), v.minLength(1))), v.minLength(1)),
  /** Uses up the nonce if a single transaction is not mined. */
  cancellation: v.optional(v.custom<Hex>(isHex)),
});

type Signed = Awaited<ReturnType<typeof read>>;
/**
 * One accepted submission. `status` never says that a job was mined, since `describe` learns that
 * from the chain. `isPublished` tells held jobs from those that `release` and `abandon` must leave
 * alone.
 */
type Job = {
  chainId: number;
  transactions: Signed[];
  cancellation?: Hex;
  status: 'pending' | 'cancelled';
  isPublished: boolean;
};

/**
 * Publishes signed transactions: /<chain id>/liveness, /fees and /submissions. A bundle is mined completely or not at
 * all.
 */
export function createSmartTransactions(world: Surroundings) {
  const desk = world.use(createFeeDesk);
  const jobs = new Map<string, Job>();

  // All transactions must come from one sender and continue its pending count without a gap. If
  // the count is 7, three transactions need the nonces 7, 8 and 9 in this order. Held jobs have
  // not reached the chain, so they do not raise the count.
  const checkNonces = async ({ chainId, transactions }: Job) => {
    const [first] = transactions;
    const next = await world.chain(chainId).getTransactionCount({ address: first!.from, blockTag: 'pending' });
    const isInRow = transactions.every(({ from, nonce }, index) => from === first!.from && nonce === next + index);
    return isInRow ? undefined : `The next nonce is ${next}`;
  };

  /** Sends a bundle in one block. If it pays a relay for its gas, the account gets the coins for that in advance. */
  const publish = async (job: Job): Promise<string | undefined> => {
    const { chainId, transactions } = job;
    const chain = world.chain(chainId);
    const address = transactions[0]!.from;
    const calls = transactions.map(({ from, to, data, value }) => ({ from, to, data, value: toHex(value) }));
    // The trial runs before anything is changed or sent, so a bundle with a failing transaction is
    // refused as a whole and leaves no trace on the chain.
    const trial = await simulateOnChain(`${world.worldUrl}/control/chains/${chainId}`, {
      transactions: calls,
      withCallTrace: true,
    });
    if (trial.transactions.some(({ error }) => error)) return 'It would be undone';
    // Only bundles can have their gas advanced. A single transaction goes to the chain as it is,
    // with whatever balance the account has.
    if (transactions.length > 1) {
      const balance = await chain.getBalance({ address });
      const cost = transactions.reduce((sum, { maxCost }) => sum + maxCost, 0n);
      const gas = trial.transactions.reduce((sum, { gasUsed }) => sum + BigInt(gasUsed ?? 0), 0n);
      const logs = trial.transactions.flatMap(({ callTrace }) => collectLogs(callTrace));
      // `cost` is the most that the bundle can spend, not what the trial used. With a balance of 5
      // and a cost of 8, the fee desk must find a payment in the trial's logs; the balance then
      // becomes 13. An account that can cover the cost itself needs no such payment.
      if (balance < cost) {
        if (!(await desk.isPaid({ chainId, gas, logs }))) return 'It does not pay for its gas';
        await chain.setBalance({ address, value: balance + cost });
      }
    }
    // Set before sending, so that a job whose sending fails halfway is neither sent again by
    // `release` nor cancelled by `abandon`.
    job.isPublished = true;
    // With automatic mining on, each transaction would get a block of its own. It is turned off
    // while the bundle is sent, and one block then takes all of it. If it was off already, the
    // bundle waits in the pool for whoever mines next.
    const isInstant = transactions.length > 1 && (await chain.getAutomine());
    if (isInstant) await chain.setAutomine(false);
    try {
      for (const { raw } of transactions) await chain.sendRawTransaction({ serializedTransaction: raw });
      if (isInstant) await chain.mine({ blocks: 1 });
    } finally {
      // Runs even if a transaction is rejected; otherwise the chain would stay without automatic
      // mining for everyone who uses it afterwards.
      if (isInstant) await chain.setAutomine(true);
    }
    return undefined;
  };

  const describe = async (uuid: string) => {
    const job = jobs.get(uuid);
    if (!job) return { status: 'unknown' };
    // The last transaction stands for the whole bundle: its nonce is the highest, so it cannot be
    // mined before the others.
    const hash = job.transactions.at(-1)!.hash;
    const receipt = await world
      .chain(job.chainId)
      .getTransactionReceipt({ hash })
      .catch(() => undefined);
    // A failed lookup counts as no receipt, which leaves `pending` or `cancelled` from the job. A
    // receipt takes precedence over either.
    if (!receipt) return { status: job.status };
    return { status: receipt.status === 'success' ? 'success' : 'reverted', minedHash: hash };
  };

  // Builds the endpoints of one scenario. `take` returns a reason to refuse the job, or undefined
  // to accept it. `changes` is spread last, so a route with the same key replaces the usual one.
  const answer =
    (take: (job: Job) => Promise<string | undefined>, changes: Record<string, Route> = {}): Respond =>
    (request) =>
      endpoints({
        'GET /:chainId/liveness': () => ({ body: { isLive: true } }),
        'POST /:chainId/fees': async ({ values: [chainId] }) => quoteFees(world, Number(chainId), 1n),
        'GET /:chainId/submissions': async ({ query }) => {
          const uuids = readList(query.uuids);
          return { body: Object.fromEntries(await Promise.all(uuids.map(async (id) => [id, await describe(id)]))) };
        },
        'POST /:chainId/submissions': async ({ values: [chainId], body }) => {
          const { transactions: forms, cancellation } = readInput(SubmissionSchema, body);
          // The last variant has the highest fee and the best chance of being mined.
          const transactions = await Promise.all(forms.map((variants) => read(variants.at(-1)!)));
          if (transactions.some((transaction) => transaction.chainId !== Number(chainId))) return refuse('Wrong chain');
          const job: Job = {
            chainId: Number(chainId),
            transactions,
            cancellation,
            status: 'pending',
            isPublished: false,
          };
          // `take` runs only if the nonces fit, so a refused bundle never reaches `publish`. A
          // refused job is not stored and gets no id.
          const refusal = (await checkNonces(job)) ?? (await take(job));
          if (refusal) return refuse(refusal);
          const uuid = randomUUID();
          jobs.set(uuid, job);
          const txHashes = transactions.map(({ hash }) => hash);
          // `txHash` is the hash of the last transaction, the one that `describe` watches.
          // `txHashes` is added only for a bundle of two or more.
          return { body: { uuid, txHash: txHashes.at(-1), ...(txHashes.length > 1 && { txHashes }) } };
        },
        ...changes,
      })(request);

  return {
    scenarios: {
      normal: answer(publish),
      empty: () => notFound,
      wrong: () => ({ body: { isLive: 'yes', fees: 7 } }),
      'not-live': answer(publish, { 'GET /:chainId/liveness': () => ({ body: { isLive: false } }) }),
      /** Accepts submissions but publishes nothing until "release". */
      held: answer(async () => undefined),
      refused: answer(async () => 'Refused'),
      /** Drops submissions, and uses up their nonce if it can. */
      dropped: answer(async (job) => {
        // The submitted hash never gets a receipt, so `describe` goes on to report `cancelled`,
        // even when the cancellation itself is mined.
        job.status = 'cancelled';
        if (job.cancellation) {
          await world.chain(job.chainId).sendRawTransaction({ serializedTransaction: job.cancellation });
        }
        return undefined;
      }),
      /** Drops submissions and leaves their nonce unused. */
      abandoned: answer(async (job) => {
        job.status = 'cancelled';
        return undefined;
      }),
      /** Asks for a thousand times the gas price. */
      greedy: answer(publish, {
        'POST /:chainId/fees': async ({ values: [chainId] }) => quoteFees(world, Number(chainId), 1000n),
      }),
    },
    commands: {
      /** Drops held submissions and leaves their nonces unused. */
      abandon: command({
        input: v.object({}),
        run() {
          for (const job of jobs.values()) if (!job.isPublished) job.status = 'cancelled';
        },
        button: { label: 'Give up what is held', example: {} },
      }),
      release: command({
        input: v.object({}),
        async run() {
          // Jobs go out one after another in the order of their submission, because a later one
          // may need the nonce that follows an earlier one. A job that `publish` refuses stays
          // pending and is tried again at the next release.
          for (const job of jobs.values()) if (!job.isPublished && job.status === 'pending') await publish(job);
        },
        button: { label: 'Release what is held', example: {} },
      }),
    },
  } satisfies Backend;
}

/**
 * Fields that parsing leaves out get a zero value, so the sums on bundles need no further checks.
 * The sender is recovered from the signature, not taken from the request. `maxCost` is the worst
 * case: 21,000 gas at a maximum of 2 gwei, with no value, gives 42,000 gwei.
 */
async function read(raw: Hex) {
  const { chainId, to, data = '0x', value = 0n, nonce = 0, gas = 0n, maxFeePerGas = 0n } = parseTransaction(raw);
  const from = await recoverTransactionAddress({ serializedTransaction: raw as TransactionSerialized });
  const maxCost = gas * maxFeePerGas + value;
  return { raw, hash: keccak256(raw), from, chainId, to: to ?? undefined, data, value, nonce, maxCost };
}

/** Three fee levels, each a little higher. */
async function quoteFees(world: Surroundings, chainId: number, factor: bigint): Promise<Answer> {
  // With a base fee of 10 gwei and a factor of 1, the 110 percent level has a tip of 1.1 gwei and
  // a maximum of 11 + 1.1 = 12.1 gwei. Amounts are returned as strings because JSON cannot hold a
  // bigint.
  const { baseFeePerGas } = await world.chain(chainId).getBlock();
  const toFees = (percent: bigint) => {
    const tip = (1_000_000_000n * percent * factor) / 100n;
    return {
      maxFeePerGas: String(((baseFeePerGas ?? 0n) * percent * factor) / 100n + tip),
      maxPriorityFeePerGas: String(tip),
    };
  };
  return { body: { fees: [toFees(110n), toFees(125n), toFees(140n)] } };
}

const refuse = (error: string): Answer => ({ status: 400, body: { error } });
