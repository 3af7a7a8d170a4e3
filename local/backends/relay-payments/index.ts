/*
 * Answers the quote, execute and status endpoints of Relay on top of a solver that keeps the
 * orders. A quote prices the request, opens an order under a new id and returns the steps by which
 * the user pays it; the status endpoint later looks up that id and translates the order's state.
 * Payments on the exchange are matched by nonce: the quote stores the nonce in `payments`, and
 * each status request searches the solver's ledger for it. The scenarios combine these handlers
 * and replace single answers.
 */
import { randomBytes } from 'node:crypto';
import { AmountSchema, ChainNumberSchema } from '@nembra/primitives';
import type { paths } from '@relayprotocol/relay-sdk';
import * as v from 'valibot';
import {
  type Address,
  encodeFunctionData,
  erc20Abi,
  formatUnits,
  type Hex,
  isAddress,
  isHex,
  parseUnits,
  toHex,
} from 'viem';
import { type Answer, type Backend, type BackendRequest, notFound, type Surroundings } from '../backend';
import { createHyperliquid } from '../hyperliquid';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import {
  type Asset,
  createSolver,
  HYPERCORE,
  type OrderRecord,
  solverAddress,
  type Terms,
} from '../solver/createSolver';

type Quote = paths['/quote/v2']['post']['responses']['200']['content']['application/json'];
type Status = paths['/intents/status/v3']['get']['responses']['200']['content']['application/json'];

/**
 * Accepts addresses in any mix of cases, since viem checks the checksum only in strict mode.
 */
const AddressText = v.custom<Address>((value) => typeof value === 'string' && isAddress(value, { strict: false }));
/**
 * Checks only for hex, because the exchange's currency id has 16 bytes and would fail as an
 * address.
 */
const CurrencyText = v.custom<Address>(isHex);
const HexText = v.custom<Hex>((value) => value === '0x' || isHex(value));
const AuthorizationSchema = v.object({
  chainId: v.number(),
  address: AddressText,
  nonce: v.number(),
  yParity: v.number(),
  r: HexText,
  s: HexText,
});
/**
 * Amounts arrive as text and become bigints only in the handler. A call without a value counts as
 * "0".
 */
const QuoteRequestSchema = v.object({
  user: AddressText,
  recipient: v.optional(AddressText),
  refundTo: v.optional(AddressText),
  originChainId: ChainNumberSchema,
  destinationChainId: ChainNumberSchema,
  originCurrency: CurrencyText,
  destinationCurrency: CurrencyText,
  amount: AmountSchema,
  tradeType: v.picklist(['EXACT_INPUT', 'EXACT_OUTPUT', 'EXPECTED_OUTPUT']),
  txs: v.optional(v.array(v.object({ to: AddressText, data: HexText, value: v.optional(AmountSchema, '0') }))),
  authorizationList: v.optional(v.array(AuthorizationSchema)),
  useDepositAddress: v.optional(v.boolean()),
});
const ExecuteSchema = v.object({
  executionKind: v.literal('rawCalls'),
  data: v.object({
    chainId: ChainNumberSchema,
    to: AddressText,
    data: HexText,
    value: AmountSchema,
    authorizationList: v.optional(v.array(AuthorizationSchema)),
  }),
  requestId: v.string(),
});

const FILL_SECONDS = 3;
const EXCHANGE_DOLLAR = 'USDC:0x6d1e7cde53ba9467b783cb7c530ce054';
/**
 * The solver's token for payments on the exchange. The wallet's action names the same money by
 * `EXCHANGE_DOLLAR` instead.
 */
const EXCHANGE_CURRENCY: Hex = '0x00000000000000000000000000000000';

/** The bridge service Relay: quotes with ready calls, and their status. Works with the service's own client. */
export function createRelay(world: Surroundings) {
  const solver = world.use(createSolver);

  // The outer call fixes the options and returns the handler, so each scenario can have its own
  // variant.
  const quote =
    ({ isSubsidised = false } = {}) =>
    async ({ body }: BackendRequest): Promise<Answer> => {
      const ask = readInput(QuoteRequestSchema, body);
      const amount = BigInt(ask.amount);
      // Only EXACT_INPUT fixes what the user pays. Both other types fix what arrives, and the
      // solver works out the opposite side.
      const terms = await solver.price({
        source: { chainId: ask.originChainId, token: ask.originCurrency },
        target: { chainId: ask.destinationChainId, token: ask.destinationCurrency },
        ...(ask.tradeType === 'EXACT_INPUT' ? { sourceAmount: amount } : { targetAmount: amount }),
      });
      if (!terms) return noRoute();
      const { source, sourceAmount, target, targetAmount } = terms;
      const requestId = toHex(randomBytes(32));
      // The order exists from the quote on, before anything is paid, so that a deposit or a status
      // request can find it by its id. The user is both the recipient and the one to refund unless
      // the request names others.
      const order = solver.open({
        id: requestId,
        by: 'relay',
        source: { ...source, amount: sourceAmount },
        target: { ...target, amount: targetAmount },
        recipient: ask.recipient ?? ask.user,
        refundTo: ask.refundTo ?? ask.user,
        calls: ask.txs?.map((call) => ({ ...call, value: BigInt(call.value) })),
        authorizationList: ask.authorizationList,
      });
      const check = { endpoint: `/intents/status?requestId=${requestId}`, method: 'GET' };
      const isOnChain = source.chainId !== HYPERCORE;
      // The exchange is tested first, as it has no chain to send a transaction on;
      // `useDepositAddress` has no effect there. On a chain, a deposit address needs a single
      // transfer, while the solver's own calls may need an approval before the deposit.
      const steps = !isOnChain
        ? [describeExchangeStep(order)]
        : ask.useDepositAddress
          ? [
              describeStep({
                id: 'deposit',
                requestId,
                call: transferTo(order),
                from: ask.user,
                chainId: source.chainId,
                check,
              }),
            ]
          : await listSteps(order, ask.user, check);
      const answer: Quote = { steps, ...describeTerms(terms, isSubsidised) };
      return { body: answer };
    };

  // The approval has to come first, or the deposit couldn't take the token. Only the deposit
  // carries the check, because an approval alone doesn't advance the order.
  const listSteps = async (order: OrderRecord, from: Address, check: Check) => {
    const { chainId } = order.source;
    const { approval, deposit } = await solver.getDepositCalls(order, from);
    const requestId = order.id;
    return [
      ...(approval ? [describeStep({ id: 'approve', requestId, call: approval, from, chainId })] : []),
      describeStep({ id: 'deposit', requestId, call: deposit, from, chainId, check }),
    ];
  };

  // Pays by a plain token transfer. The address is derived from the order's id, so the payment
  // needs no further data to be matched.
  const transferTo = ({ id, source: { amount, token } }: OrderRecord) => ({
    to: token,
    data: encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [solver.getDepositAddress(id), amount] }),
  });

  /** Payments on the exchange, which has a ledger instead of a chain. */
  const payments = new Map<number, string>();
  const describeExchangeStep = ({ id, source }: OrderRecord) => {
    // Adding the size keeps nonces apart when quotes share a millisecond: with two entries at time
    // 1000 the nonce is 1002, and the next is 1003. Entries must stay in the map for this to hold.
    const nonce = world.now() + payments.size;
    payments.set(nonce, id);
    const parameters = {
      hyperliquidChain: 'Mainnet',
      destination: solverAddress.toLowerCase(),
      sourceDex: '',
      destinationDex: '',
      token: EXCHANGE_DOLLAR,
      amount: formatUnits(source.amount, 8),
      fromSubAccount: '',
      nonce,
    };
    return {
      id: 'deposit' as const,
      action: 'Confirm transaction in your wallet',
      description: 'Deposit the funds',
      kind: 'transaction',
      requestId: id,
      items: [{ status: 'incomplete', data: { action: { type: 'sendAsset', parameters }, nonce } }],
    };
  };
  // Reports payments from the ledger to the solver. Entries are never removed from `payments`, so
  // the same payment is reported again at each status request.
  const noteExchangePayments = () => {
    // Without an exchange quote there is nothing to match, and the exchange needn't be opened.
    if (payments.size === 0) return;
    const { ledger } = world
      .use(createHyperliquid)
      .exchangeOf('mainnet')
      .open(solverAddress.toLowerCase() as Hex);
    for (const { delta, hash } of ledger) {
      const id = delta.type === 'send' ? payments.get(delta.nonce) : undefined;
      // The second condition is already covered by the missing id; it tells TypeScript that
      // `delta` has an amount.
      if (!id || delta.type !== 'send') continue;
      // Uses the same 8 decimals as the quote, which writes 150000000 units as "1.5".
      const amount = parseUnits(delta.amount, 8);
      solver.noteDeposit(id, { chainId: HYPERCORE, token: EXCHANGE_CURRENCY, amount, depositHash: hash as Hex });
    }
  };

  const tell = async ({ query: { requestId = '' } }: BackendRequest): Promise<Answer> => {
    // Must run before the lookup, so that a new payment on the exchange already counts in this
    // answer.
    noteExchangePayments();
    const order = await solver.find(requestId);
    if (!order) return { status: 404, body: { message: 'Request not found' } };
    const { depositHash, fillHash, refundHash, source, state, target } = order;
    const statuses = {
      waiting: 'waiting',
      deposited: 'pending',
      filled: 'success',
      refunded: 'refund',
      failed: 'failure',
    } as const;
    // An order is either filled or paid back, so one hash at most is reported as the outcome.
    // While it waits, the list is empty.
    const outcome = fillHash ?? refundHash;
    const answer: Status = {
      status: statuses[state],
      inTxHashes: depositHash ? [depositHash] : [],
      txHashes: outcome ? [outcome] : [],
      updatedAt: world.now(),
      originChainId: source.chainId,
      destinationChainId: target.chainId,
    };
    return { body: answer };
  };

  /** Submits calls for an account without coins for gas. */
  const execute = async ({ body }: BackendRequest): Promise<Answer> => {
    const { data: call, requestId } = readInput(ExecuteSchema, body);
    // The relay's account sends the call and so pays for its gas. The value is set after the
    // spread, to replace the text with a bigint.
    await world.sendAs('relay', { ...call, value: BigInt(call.value), gas: 3_000_000n });
    return { body: { message: 'Transaction submitted', requestId } };
  };

  // Serves both paths with one handler, so a scenario can't replace one and forget the other.
  const statusPaths = (answer: (request: BackendRequest) => Answer | Promise<Answer>) => ({
    'GET /intents/status': answer,
    'GET /intents/status/v3': answer,
  });
  const serve = (options = {}) =>
    endpoints({
      'POST /quote': quote(options),
      'POST /quote/v2': quote(options),
      'POST /execute': execute,
      ...statusPaths(tell),
    });
  return {
    scenarios: {
      normal: serve(),
      /** `held` never fills a deposit, `failed` reports it as failed, `refunded` pays it back. */
      held: serve(),
      failed: serve(),
      refunded: serve(),
      /** A sponsor pays the fee. */
      subsidised: serve({ isSubsidised: true }),
      /** Deposits work, but their status can't be read. */
      'status-down': endpoints({
        'POST /quote': quote(),
        'POST /execute': execute,
        ...statusPaths(() => ({ status: 503, body: { message: 'Try again later' } })),
      }),
      /** Submits the calls, but a proxy in between answers with an error. */
      'execute-lost': endpoints({
        'POST /quote': quote(),
        'POST /execute': async (request) => {
          // Waits for the submission before it answers with the error. The client is told of a
          // failure although the calls went out, and only the status shows the truth.
          await execute(request);
          return { status: 429, body: '' };
        },
        ...statusPaths(tell),
      }),
      'no-route': noRoute,
      empty: () => notFound,
      // Has the right keys with values of the wrong type, for clients that check the shape of an
      // answer.
      wrong: () => ({ body: { steps: 'none', fees: -7 } }),
    },
  } satisfies Backend;
}

/**
 * Used for a single quote that the solver can't price, and as a scenario that answers every
 * request this way.
 */
const noRoute = (): Answer => ({
  status: 400,
  body: { errorCode: 'NO_SWAP_ROUTES_FOUND', message: 'No routes found' },
});

type Check = { endpoint: string; method: string };

/**
 * Builds one step with one transaction. The value is written as text, since JSON has no bigint,
 * and `check` is left out entirely when there is none.
 */
const describeStep = ({
  id,
  requestId,
  call: { to, data, value = 0n },
  from,
  chainId,
  check,
}: {
  id: 'approve' | 'deposit';
  requestId: string;
  call: { to: Address; data: Hex; value?: bigint };
  from: Address;
  chainId: number;
  check?: Check;
}) => ({
  id,
  action: 'Confirm transaction in your wallet',
  description: id === 'approve' ? 'Approve the token' : 'Deposit the funds',
  kind: 'transaction',
  requestId,
  items: [{ status: 'incomplete', data: { from, to, data, value: String(value), chainId }, ...(check && { check }) }],
});

function describeTerms({ feeUsd, source, sourceAmount, target, targetAmount }: Terms, isSubsidised: boolean) {
  // Converts the fee from dollars to the token's smallest unit: 0.25 dollars in a token worth 1
  // dollar with 6 decimals gives 250000. Rounding up also yields the whole number that BigInt
  // insists on.
  const fee = describeMoved(source, BigInt(Math.ceil((feeUsd / source.dollars) * 10 ** source.decimals)));
  const nothing = describeMoved(source, 0n);
  // A subsidy changes no amounts: the same fee is listed once more as `subsidized`.
  return {
    fees: { gas: nothing, relayer: fee, app: nothing, ...(isSubsidised && { subsidized: fee }) },
    details: {
      operation: 'bridge',
      currencyIn: describeMoved(source, sourceAmount),
      currencyOut: describeMoved(target, targetAmount),
      timeEstimate: FILL_SECONDS,
    },
  };
}

/**
 * Describes an amount as units, as a decimal and in dollars: 1500000 units with 6 decimals at 2
 * dollars become "1.5" and "3.000000". A zero token means the chain's own coin, except on the
 * exchange, whose dollar has a zero id too. The minimum equals the amount, so no slippage is
 * allowed for.
 */
const describeMoved = ({ chainId, decimals, dollars, name, symbol, token }: Asset, amount: bigint) => ({
  currency: {
    chainId,
    address: token,
    symbol,
    name,
    decimals,
    metadata: { verified: true, isNative: chainId !== HYPERCORE && BigInt(token) === 0n },
  },
  amount: String(amount),
  amountFormatted: formatUnits(amount, decimals),
  amountUsd: ((Number(amount) / 10 ** decimals) * dollars).toFixed(6),
  minimumAmount: String(amount),
});
