/*
 * Takes calls over JSON-RPC, checks them by simulation and sends them from the relay's own
 * account. A request passes through `answer`, which finds the chain and validates the call, and
 * then through the scenario's `take`, which returns a reason to refuse or nothing. Accepted calls
 * become jobs under a random uuid, and clients ask for their status by it. The jobs, the offers
 * and the fee desk are shared by all scenarios and commands, so a call held in one scenario can be
 * released later.
 */
import { randomUUID } from 'node:crypto';
import { RPC_METHOD_SEND_RELAY, RPC_METHOD_SIMULATE } from '@nembra/vigilo-api-service';
import * as v from 'valibot';
import { type Address, type Hex, isAddress, isHex, type SignedAuthorization } from 'viem';
import { recoverAuthorizationAddress } from 'viem/utils';
import { accountOf } from '../../chain/keys';
import { type Answer, type Backend, command, notFound, type Respond, type Surroundings } from '../backend';
import { endpoints } from '../route';
import { collectLogs, simulateOnChain } from '../simulation/simulateOnChain';
import { createOffers } from './createOffers';
import { createFeeDesk } from './FeeDesk';

/**
 * Without strict mode, addresses with a wrong checksum in their letter case are accepted too.
 */
const AddressText = v.custom<Address>((value) => typeof value === 'string' && isAddress(value, { strict: false }));
const HexText = v.custom<Hex>(isHex);

const RelaySchema = v.object({
  to: AddressText,
  data: HexText,
  authorizationList: v.optional(
    v.array(
      v.object({ address: AddressText, chainId: HexText, nonce: HexText, r: HexText, s: HexText, yParity: HexText }),
    ),
  ),
});
type RelayCall = v.InferOutput<typeof RelaySchema>;

/**
 * A job without a hash has not been sent. `hasGivenUp` counts only until there is a hash: once a
 * dropped call is released, its status follows the receipt.
 */
type Job = { chainId: number; call: RelayCall; hash?: Hex; hasGivenUp?: boolean };

const GAS_LIMIT = 3_000_000n;

/**
 * The relay Vigilo, which submits calls from its own account: JSON-RPC at /<network>/api/ with
 * `nodara_simulateTransactions` and `eth_sendRelayTransaction`, and below it /smart-transactions/<uuid>, and
 * /networks, which lists its services on each chain.
 */
export function createVigilo(world: Surroundings) {
  const desk = world.use(createFeeDesk);
  const jobs = new Map<string, Job>();
  const offers = world.use(createOffers);
  // Finds the chain by the network name in the path, and gives undefined for a name that is not on
  // offer.
  const chainOf = (network: string) => [...offers].find(([, offer]) => offer.network === network)?.[0];

  // The hash is set only once the transaction is submitted, so a job whose sending fails can still
  // be released.
  const send = async (job: Job, gas = GAS_LIMIT) => {
    const { chainId, call } = job;
    const authorizationList = call.authorizationList?.map(toSignedAuthorization);
    job.hash = await world.sendAs('vigilo', { chainId, to: call.to, data: call.data, gas, authorizationList });
  };

  /** Simulates a call with the account upgrades of its authorizations, and refuses it if it would revert. */
  const refuse = async (chainId: number, { to, data, authorizationList = [] }: RelayCall) => {
    // An authorization takes effect only if its nonce equals the account's current one, and the
    // chain skips it otherwise. The simulation therefore gets just the upgrades that would really
    // happen.
    const upgrades = [];
    for (const authorization of authorizationList) {
      const signed = toSignedAuthorization(authorization);
      const from = await recoverAuthorizationAddress({ authorization: signed });
      const nonce = await world.chain(chainId).getTransactionCount({ address: from });
      if (nonce === signed.nonce) upgrades.push({ address: signed.address, from });
    }
    // The relay is the sender here, as it is when the call is submitted, so the simulation sees
    // the same caller.
    const transactions = [{ from: accountOf('vigilo').address, to, data, authorizationList: upgrades }];
    const url = `${world.worldUrl}/control/chains/${chainId}`;
    // The call trace is needed for its logs, in which the fee desk looks for the payment to its
    // collector.
    const [result] = (await simulateOnChain(url, { transactions, withCallTrace: true })).transactions;
    if (!result || result.error) return `The call would be undone: ${result?.error}`;
    const logs = collectLogs(result.callTrace);
    const isPaid = await desk.isPaid({ chainId, gas: BigInt(result.gasUsed ?? 0), logs });
    return isPaid ? undefined : 'The call does not pay its fee';
  };

  // `take` decides what happens to a valid call: a returned text refuses it, and undefined accepts
  // it.
  const answer =
    (take: (job: Job) => Promise<string | undefined>, describe = describeJob): Respond =>
    (request) => {
      // Splits the path into network and rest: /ethereum-mainnet/api/smart-transactions/7 gives
      // "ethereum-mainnet" and "/smart-transactions/7". The routes below are matched against the
      // rest alone.
      const [, network = '', path = ''] = /^\/([^/]+)\/api(\/.*)$/.exec(request.path) ?? [];
      const chainId = chainOf(network);
      if (!chainId) return notFound;
      return endpoints({
        'GET /networks': () => ({ body: Object.fromEntries(offers) }),
        'GET /smart-transactions/:uuid': async ({ values: [uuid = ''] }) => {
          const job = jobs.get(uuid);
          return job ? { body: { transactions: [await describe(world, job)] } } : notFound;
        },
        'POST /': async ({ body }) => {
          const { method, params } = Object(body) as { method?: string; params?: unknown[] };
          // Simulations are answered before the relay checks, since their parameters have another
          // shape and need no relay offer on the chain.
          if (method === RPC_METHOD_SIMULATE) {
            const question = Object(params?.[0]);
            return { body: { result: await simulateOnChain(`${world.worldUrl}/control/chains/${chainId}`, question) } };
          }
          const call = v.safeParse(RelaySchema, params?.[0]);
          // The order decides which error a client sees: first a malformed request, then a chain
          // without the service, and last a refusal of the call itself.
          if (method !== RPC_METHOD_SEND_RELAY || !call.success) return toError(-32602, 'Invalid request');
          if (!offers.get(chainId)?.relayTransactions) return toError(-32601, 'Not offered on this chain');
          const job = { chainId, call: call.output };
          const refusal = await take(job);
          if (refusal) return toError(-32000, refusal);
          const uuid = randomUUID();
          // Only accepted calls are stored. The map holds the same object that `take` received, so
          // a hash set on it later shows up in the status.
          jobs.set(uuid, job);
          return { body: { result: { uuid } } };
        },
      })({ ...request, path });
    };
  // Wraps an action so that it runs only for calls that pass the simulation and pay their fee. The
  // reason for a refusal is passed on to `answer`.
  const checked =
    (act: (job: Job) => Promise<void> | void) =>
    async (job: Job): Promise<string | undefined> => {
      const refusal = await refuse(job.chainId, job.call);
      if (!refusal) await act(job);
      return refusal;
    };

  return {
    scenarios: {
      normal: answer(checked((job) => send(job))),
      empty: (request) => (request.path.endsWith('/networks') ? { body: {} } : notFound),
      wrong: () => ({ body: { result: { uuid: 7 } } }),
      /** Accepts calls but doesn't send them until "release". */
      held: answer(checked(() => {})),
      refused: answer(async () => 'Refused'),
      /** Sends calls with too little gas. */
      reverted: answer(checked((job) => send(job, 100_000n))),
      /** Reports calls as failed, but can still send them by "release". */
      dropped: answer(
        checked((job) => {
          job.hasGivenUp = true;
        }),
      ),
      /** Doesn't send calls, and names an unrelated transaction. */
      lying: answer(
        checked(async (job) => {
          // The hash belongs to a real transfer of 1 wei, so the status becomes VALIDATED although
          // the call never ran. As the job has a hash, "release" skips it.
          job.hash = await world.sendAs('vigilo', { chainId: job.chainId, to: desk.collector, value: 1n });
        }),
      ),
    },
    commands: {
      /** Sends held and dropped calls. */
      release: command({
        input: v.object({}),
        async run() {
          // Sends one call after another in the order of acceptance. Jobs with a hash are skipped,
          // so a second release does not send them again.
          for (const job of jobs.values()) if (!job.hash) await send(job);
        },
        button: { label: 'Release what is held', example: {} },
      }),
      /** Changes the services on a chain. */
      offer: command({
        input: v.object({
          chainId: v.number(),
          relayTransactions: v.optional(v.boolean()),
          smartTransactions: v.optional(v.boolean()),
          sendBundle: v.optional(v.boolean()),
          sponsored: v.optional(v.boolean()),
          feeToken: v.optional(AddressText),
        }),
        run({ chainId, sponsored, feeToken, ...features }) {
          // A chain without an offer gets one under a made-up name, so chain 8453 would be reached
          // at /chain-8453/api/.
          const offer = offers.get(chainId) ?? { network: `chain-${chainId}`, chainID: chainId };
          // Services left out of the input keep their earlier setting, because only the given ones
          // are spread over the offer.
          offers.set(chainId, { ...offer, ...features });
          // Compared with undefined, because false is a meaningful value that ends the sponsoring.
          if (sponsored !== undefined) desk.setSponsored(chainId, sponsored);
          if (feeToken) desk.accept(chainId, feeToken);
        },
        button: { label: 'Offer on the chain', example: { chainId: 8453, relayTransactions: true, sponsored: true } },
      }),
      /** The submitted calls, for tests that replay or alter them. */
      calls: command({ input: v.object({}), run: () => [...jobs.values()].map(({ call }) => call) }),
    },
    notes: () => ({ 'The relay collects fees at': desk.collector }),
  } satisfies Backend;
}

/**
 * Derives the status from the job and the chain on each request, so nothing has to be updated when
 * a block arrives.
 */
async function describeJob(world: Surroundings, { chainId, hash, hasGivenUp }: Job) {
  if (hasGivenUp && !hash) return { status: 'FAILED', errorReason: 'Dropped' };
  if (!hash) return { status: 'PENDING' };
  // viem throws while there is no receipt for the hash, and this is reported as pending.
  const receipt = await world
    .chain(chainId)
    .getTransactionReceipt({ hash })
    .catch(() => undefined);
  if (!receipt) return { hash, status: 'PENDING' };
  return receipt.status === 'success'
    ? { hash, status: 'VALIDATED' }
    : { hash, status: 'FAILED', errorReason: 'Reverted' };
}

/**
 * Turns the hex quantities of the request into the numbers that viem expects, so a chain id of
 * 0x8f becomes 143. The signature's r and s stay in hex.
 */
function toSignedAuthorization(given: NonNullable<RelayCall['authorizationList']>[number]): SignedAuthorization {
  const { address, chainId, nonce, r, s, yParity } = given;
  return { address, chainId: Number(chainId), nonce: Number(nonce), r, s, yParity: Number(yParity) };
}

/**
 * The error travels in the JSON body, as is usual for JSON-RPC, and no HTTP status is set for it.
 */
const toError = (code: number, message: string): Answer => ({ body: { error: { code, message } } });
