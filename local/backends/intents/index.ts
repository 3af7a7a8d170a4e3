/*
 * Quotes payments across chains, submits calls for payers without coins for gas, and reports how a
 * payment goes. A quote opens one order at the solver for each provider and keeps it in `intents`
 * under the order's id; submitting, signing and asking for the status find it there by that id.
 * The solver holds the order's progress, while this server adds the payer, the provider and the
 * hash of a transaction that it sent itself. The scenarios wrap or replace the same routes to
 * imitate failures.
 */
import { AddressSchema, AmountSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { type Address, type Hex, isAddressEqual, isHex, toHex } from 'viem';
import { formatUnits, recoverAuthorizationAddress } from 'viem/utils';
import { RequestError } from '../../http';
import type { Answer, Backend, BackendRequest, Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import { createSolver, HYPERCORE, type OrderRecord } from '../solver/createSolver';
import { signDollars, takeDollars } from './hypercore';

const HexSchema = v.custom<Hex>((value) => value === '0x' || isHex(value));
const PlaceSchema = v.object({ chainId: v.number(), token: AddressSchema });
const AuthorizationsSchema = v.optional(
  v.array(
    v.object({
      chainId: v.number(),
      address: AddressSchema,
      nonce: v.number(),
      yParity: v.number(),
      r: HexSchema,
      s: HexSchema,
    }),
  ),
);

/**
 * `amount` belongs to the source token with EXACT_INPUT and to the target token with
 * EXPECTED_OUTPUT. Calls carry their value as hex, which `BigInt` reads as well as decimal text.
 */
const AskSchema = v.object({
  source: PlaceSchema,
  target: PlaceSchema,
  amount: AmountSchema,
  tradeType: v.picklist(['EXACT_INPUT', 'EXPECTED_OUTPUT']),
  sender: AddressSchema,
  recipient: AddressSchema,
  supportsGasless: v.boolean(),
  calls: v.optional(v.array(v.object({ to: AddressSchema, data: HexSchema, value: HexSchema }))),
  authorizationList: AuthorizationsSchema,
});
type Ask = v.InferOutput<typeof AskSchema>;

const SubmitSchema = v.object({
  provider: v.string(),
  id: HexSchema,
  chainId: v.number(),
  to: AddressSchema,
  data: HexSchema,
  value: AmountSchema,
  authorizationList: AuthorizationsSchema,
});

/** The providers, each with its fee on top of the solver's. */
const PROVIDERS = { swift: 0.001, thrifty: 0.0005 };
const SECONDS = 3;
const GAS = 3_000_000n;

/**
 * `sourceHash` is set once `submit` has sent the calls, and its presence is what stops a second
 * submission. It stays empty when payers send the calls themselves.
 */
type Intent = { order: OrderRecord; sender: Address; provider: string; isGasless: boolean; sourceHash?: Hex };

/** The product's server for payments across chains. It compares two providers, and can submit the payer's calls. */
export function createIntents(world: Surroundings) {
  const solver = world.use(createSolver);
  const intents = new Map<string, Intent>();

  // Prices one ask with one provider and opens an order for it, so two offers for the same ask
  // have different ids. A missing route throws, which `quote` turns into a rejected result.
  const offer = async (ask: Ask, provider: keyof typeof PROVIDERS) => {
    const amount = BigInt(ask.amount);
    const isExactInput = ask.tradeType === 'EXACT_INPUT';
    const terms = await solver.price({
      source: ask.source,
      target: ask.target,
      ...(isExactInput ? { sourceAmount: amount } : { targetAmount: amount }),
    });
    if (!terms) throw new Error('No route');
    // The fee becomes a whole number of millionths, so that the cut is exact integer arithmetic:
    // 0.001 gives 1000 and 0.0005 gives 500. The division rounds down, so 1999 units at 500
    // millionths cost nothing.
    const share = BigInt(Math.round(PROVIDERS[provider] * 1e6));
    const cut = (whole: bigint) => (whole * share) / 1_000_000n;
    // The fee falls on the side that the payer didn't fix. With a fixed input and a target of
    // 998,000, swift cuts 998 and pays out 997,002. With a fixed output and a source of 1,002,000,
    // it adds 1,002 and asks for 1,003,002.
    const sourceAmount = isExactInput ? terms.sourceAmount : terms.sourceAmount + cut(terms.sourceAmount);
    const targetAmount = isExactInput ? terms.targetAmount - cut(terms.targetAmount) : terms.targetAmount;
    const order = solver.open({
      id: toHex(crypto.getRandomValues(new Uint8Array(32))),
      by: 'intents',
      source: { ...terms.source, amount: sourceAmount },
      target: { ...terms.target, amount: targetAmount },
      recipient: ask.recipient,
      refundTo: ask.sender,
      calls: ask.calls?.map(({ value, ...call }) => ({ ...call, value: BigInt(value) })),
      authorizationList: ask.authorizationList?.map(toSigned),
    });
    const isOnExchange = ask.source.chainId === HYPERCORE;
    // A source on the exchange has no chain client to ask for a balance, so the check stops before
    // `world.chain`. It counts as having coins, which keeps such a payment from being gasless.
    const hasCoins = isOnExchange || (await world.chain(ask.source.chainId).getBalance({ address: ask.sender })) > 0n;
    // Gasless needs both: the payer supports it, and holds no native coins to pay for gas.
    const isGasless = ask.supportsGasless && !hasCoins;
    intents.set(order.id, { order, sender: ask.sender, provider, isGasless });
    // Derived from the source amount after the fee was added, and used for the displayed fee only.
    // The amounts of the order stay in integers.
    const dollars = Number(formatUnits(sourceAmount, terms.source.decimals)) * terms.source.dollars;
    return {
      id: order.id,
      gasless: isGasless,
      steps: isOnExchange ? [signDollars(world, order)] : await listCalls(order, ask.sender),
      duration: SECONDS,
      fees: { nembra: '0', provider: (terms.feeUsd + dollars * PROVIDERS[provider]).toFixed(6) },
      input: { raw: String(sourceAmount), formatted: formatUnits(sourceAmount, terms.source.decimals) },
      output: { raw: String(targetAmount), formatted: formatUnits(targetAmount, terms.target.decimals) },
    };
  };

  // Keeps the approval ahead of the deposit, since the deposit depends on the allowance, and
  // leaves out a call that isn't needed. Values become text because JSON can't hold a bigint; a
  // missing value becomes "0".
  const listCalls = async (order: OrderRecord, sender: Address) => {
    const { approval, deposit } = await solver.getDepositCalls(order, sender);
    return [approval, deposit].flatMap((call) => (call ? [{ ...call, value: String(call.value ?? 0n) }] : []));
  };

  const quote = async ({ body }: BackendRequest): Promise<Answer> => {
    const ask = readInput(AskSchema, body);
    const providers = Object.keys(PROVIDERS) as (keyof typeof PROVIDERS)[];
    // Each offer handles its own rejection, so one provider without a route doesn't take the
    // other's quote away. Results keep the order of `PROVIDERS`.
    const results = await Promise.all(
      providers.map((provider) =>
        offer(ask, provider).then(
          (found) => ({ status: 'fulfilled', provider, quote: found }),
          ({ message: reason }: Error) => ({ status: 'rejected', provider, reason }),
        ),
      ),
    );
    return { body: { results } };
  };

  const find = (id: string | undefined): Intent => {
    const intent = intents.get(id ?? '');
    if (!intent) throw new RequestError(404, 'There is no such quote');
    return intent;
  };

  /** Submits the payer's calls; a repeated request doesn't submit them again. */
  const submit = async ({ body }: BackendRequest): Promise<Answer> => {
    const { authorizationList = [], chainId, data, id, to, value } = readInput(SubmitSchema, body);
    const intent = find(id);
    // Answers before any signature is checked, so a repeated request succeeds without a second
    // transaction.
    if (intent.sourceHash) return { body: { success: true } };
    const signed = authorizationList.map(toSigned);
    const signers = await Promise.all(signed.map((authorization) => recoverAuthorizationAddress({ authorization })));
    // The order must have been quoted as gasless, and each authorization must come from its
    // sender. With an empty list, the first condition alone decides.
    if (!intent.isGasless || signers.some((signer) => !isAddressEqual(signer, intent.sender))) {
      return { body: { success: false, error: 'The payer has not signed this' } };
    }
    // The hash is stored after the sending succeeds. If it throws, the intent stays unsubmitted
    // and the request can be repeated.
    intent.sourceHash = await world.sendAs('intents', {
      chainId,
      to,
      data,
      value: BigInt(value),
      gas: GAS,
      authorizationList: signed.length > 0 ? signed : undefined,
    });
    return { body: { success: true } };
  };

  const tell = async ({ query }: BackendRequest): Promise<Answer> => {
    const { order, sourceHash } = find(query.id);
    // The solver's current record comes first; the order from the quote is the fallback.
    const { depositHash, fillHash, state } = (await solver.find(order.id)) ?? order;
    const { status } = await readOutcome(order.source.chainId, sourceHash);
    // The receipt matters just while the order is waiting: a reverted transaction can't become a
    // deposit, so it reads FAILED instead of PENDING. Once the solver has seen the deposit, its
    // state decides.
    const statuses = {
      waiting: status === 'reverted' ? 'FAILED' : 'PENDING',
      deposited: 'SUBMITTED',
      filled: 'CONFIRMED',
      refunded: 'REFUNDED',
      failed: 'FAILED',
    };
    // Calls that the payer sent have no `sourceHash` here, so the deposit's hash from the solver
    // stands in.
    return { body: { status: statuses[state], sourceHash: sourceHash ?? depositHash, targetHash: fillHash } };
  };

  // A transaction without a receipt yet makes the lookup throw. That, like a missing hash, gives
  // an undefined status, which `tell` reports as PENDING.
  const readOutcome = async (chainId: number, hash: Hex | undefined) => {
    const receipt =
      hash &&
      (await world
        .chain(chainId)
        .getTransactionReceipt({ hash })
        .catch(() => undefined));
    return { status: receipt?.status };
  };

  const serve = endpoints({
    'POST /quote': quote,
    'POST /submit': submit,
    'GET /status': tell,
    'POST /signatures/:id': async ({ body, values: [id] }) => {
      const { order, sender } = find(id);
      return takeDollars(world, { body, order, sender });
    },
  });
  const noRoute = () => ({ body: { results: [{ status: 'rejected', provider: 'swift', reason: 'No route' }] } });
  // Quotes and submissions still work, so a payment can go ahead while its status can't be read.
  const onlyQuotes: typeof serve = (request) =>
    request.path === '/status' ? { status: 503, body: { message: 'Try again later' } } : serve(request);
  return {
    scenarios: {
      normal: serve,
      /** `held` takes payments and delays the payout, `failed` never pays out, `refunded` pays back. */
      held: serve,
      failed: serve,
      refunded: serve,
      'status-down': onlyQuotes,
      /** Submits the payer's calls but answers that it refused. */
      'submit-refused': async (request) => {
        // The request is served first, so the transaction is really sent although the answer says
        // otherwise. A client that trusts the refusal and pays again would pay twice.
        const answer = await serve(request);
        return request.path === '/submit' ? { body: { success: false, error: 'Try again later' } } : answer;
      },
      'no-route': noRoute,
      empty: noRoute,
      // The shape is broken on purpose: `steps` is text instead of a list, the other fields of a
      // quote are absent, and `status` is a number.
      wrong: () => ({ body: { results: [{ status: 'fulfilled', quote: { steps: 'none' } }], status: 7 } }),
    },
  } satisfies Backend;
}

/**
 * Adds the older `v` form beside `yParity`: 0 becomes 27n and 1 becomes 28n.
 */
const toSigned = ({ yParity, ...authorization }: NonNullable<Ask['authorizationList']>[number]) => ({
  ...authorization,
  yParity,
  v: BigInt(27 + yParity),
});
