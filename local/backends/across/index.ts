/*
 * Plays a bridge's HTTP API on top of the shared solver. A quote request is validated, priced and
 * opened as an order at once, and its answer carries the transactions that the wallet has to send.
 * The ids of these orders stay in a list, through which a later status request finds the deposit
 * by its transaction hash. The scenarios reuse the same two handlers with other options, or
 * replace them with fixed answers.
 */
import { AddressSchema, AmountSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { type AbiFunction, encodeFunctionData, erc20Abi, type Hex, isHash, maxUint256, parseAbi, toHex } from 'viem';
import type { Answer, Backend, BackendRequest, Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import { type Asset, createSolver, type OrderRecord, type SolverCall } from '../solver/createSolver';

/**
 * This is only reported as the expected time; no code here waits for it.
 */
const FILL_SECONDS = 4;
/**
 * Query values arrive as text. The last step refuses NaN, so 'abc' fails here and does not reach
 * the solver as a chain number.
 */
const ChainNumberText = v.pipe(v.string(), v.transform(Number), v.number());

const QuerySchema = v.object({
  tradeType: v.picklist(['exactInput', 'exactOutput']),
  amount: AmountSchema,
  inputToken: AddressSchema,
  outputToken: AddressSchema,
  originChainId: ChainNumberText,
  destinationChainId: ChainNumberText,
  depositor: AddressSchema,
  recipient: AddressSchema,
  refundAddress: v.optional(AddressSchema),
});
const ArgumentSchema = v.object({ value: v.union([v.string(), v.array(v.string())]) });
const BodySchema = v.object({
  actions: v.array(
    v.object({
      target: AddressSchema,
      functionSignature: v.string(),
      args: v.array(ArgumentSchema),
      value: v.string(),
    }),
  ),
});

/** The bridge whose deposits are filled on the target chain, with the calls that belong to them. */
export function createAcross(world: Surroundings) {
  const solver = world.use(createSolver);
  // Every quote adds its id, even if no deposit follows. Status requests search this list alone,
  // so they can't find orders that were opened elsewhere.
  const orderIds: Hex[] = [];

  // The options come first and the request second, so that scenarios can share the handler and
  // differ only in who pays the fee.
  const quote =
    ({ isSubsidised = false } = {}) =>
    async ({ body, query }: BackendRequest): Promise<Answer> => {
      const ask = readInput(QuerySchema, query);
      const calls = readInput(BodySchema, body).actions.map(readAction);
      const amount = BigInt(ask.amount);
      // The trade type decides which side is fixed. Just one of the two amounts is passed, and the
      // terms that come back hold both.
      const terms = await solver.price({
        source: { chainId: ask.originChainId, token: ask.inputToken },
        target: { chainId: ask.destinationChainId, token: ask.outputToken },
        ...(ask.tradeType === 'exactInput' ? { sourceAmount: amount } : { targetAmount: amount }),
      });
      if (!terms) return noRoute();
      const { feeUsd, source, sourceAmount, target, targetAmount } = terms;
      // The order must exist before its deposit calls can be made, so it is opened while quoting.
      // Refunds go to the depositor unless the request names another address.
      const order = solver.open({
        id: toHex(crypto.getRandomValues(new Uint8Array(32))),
        by: 'across',
        source: { ...source, amount: sourceAmount },
        target: { ...target, amount: targetAmount },
        recipient: ask.recipient,
        refundTo: ask.refundAddress ?? ask.depositor,
        calls,
      });
      orderIds.push(order.id);
      const { approval, deposit } = await solver.getDepositCalls(order, ask.depositor);
      // A subsidy changes only the fee that is shown; the amounts in the terms stay as they were
      // priced.
      const fee = { amountUsd: isSubsidised ? '0' : feeUsd.toFixed(6) };
      // The public id drops '0x' and keeps the next 32 hex digits, half of the order id. Approval
      // transactions appear only if the solver asks for an approval; its data is then replaced by
      // an unlimited one for the deposit contract. The minimum output equals the expected one, so
      // the quote allows no slippage.
      return {
        body: {
          id: order.id.slice(2, 34),
          crossSwapType: 'bridgeableToBridgeable',
          amountType: ask.tradeType,
          // The real service asks for an unlimited allowance too.
          approvalTxns: approval && [{ chainId: source.chainId, to: approval.to, data: approveAll(deposit.to) }],
          swapTx: { ecosystem: 'evm', chainId: source.chainId, ...deposit, value: String(deposit.value ?? 0n) },
          inputToken: describe(source),
          outputToken: describe(target),
          inputAmount: String(sourceAmount),
          expectedOutputAmount: String(targetAmount),
          minOutputAmount: String(targetAmount),
          expectedFillTime: FILL_SECONDS,
          fees: { total: fee, app: { amountUsd: '0' } },
        },
      };
    };

  const tell = async ({ query: { depositTxnRef = '' } }: BackendRequest): Promise<Answer> => {
    // A missing reference becomes an empty text, which is no hash either, and so gets 400 instead
    // of 404.
    if (!isHash(depositTxnRef)) return { status: 400, body: { message: 'depositTxnRef is not a hash' } };
    // Records are read from the solver for each request, because the deposit hash is not known
    // when the id is stored. Ids without a record are skipped below.
    const orders = await Promise.all(orderIds.map((id) => solver.find(id)));
    const order = orders.find((one) => one?.depositHash === depositTxnRef);
    if (!order) return { status: 404, body: { error: 'DepositNotFoundException', message: 'Deposit not found' } };
    return { body: describeDeposit(order) };
  };

  // The normal, held, failed and refunded scenarios get equal handlers. What sets them apart can
  // show only in the state that the solver reports.
  const serve = (options = {}) => endpoints({ 'POST /swap/approval': quote(options), 'GET /deposit/status': tell });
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
        'POST /swap/approval': quote(),
        'GET /deposit/status': () => ({ status: 503, body: { message: 'Try again later' } }),
      }),
      'no-route': noRoute,
      empty: noRoute,
      wrong: () => ({ body: { swapTx: 'none', inputAmount: -7 } }),
    },
  } satisfies Backend;
}

/**
 * Being a function, it can serve as a whole scenario and also as the answer of a quote without
 * terms.
 */
const noRoute = (): Answer => ({ status: 400, body: { code: 'ROUTE_NOT_ENABLED', message: 'Route is not enabled' } });

const describe = ({ chainId, decimals, name, symbol, token }: Asset) => ({
  address: token,
  chainId,
  decimals,
  name,
  symbol,
});

const approveAll = (spender: Hex): Hex =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, maxUint256] });

function describeDeposit({ depositHash, fillHash, refundHash, state, ...order }: OrderRecord) {
  // Waiting and deposited look the same to the client. The table needs an entry for each state of
  // the solver, or the status would be undefined.
  const statuses = {
    waiting: 'pending',
    deposited: 'pending',
    filled: 'filled',
    refunded: 'refunded',
    failed: 'failed',
  };
  return {
    status: statuses[state],
    originChainId: order.source.chainId,
    destinationChainId: order.target.chainId,
    depositTxnRef: depositHash,
    fillTxnRef: fillHash ?? null,
    depositRefundTxnRef: refundHash ?? null,
  };
}

/**
 * Turns one requested action into a call for the solver. BigInt throws on text that is no whole
 * number, such as '0.5', so value must be given in the smallest unit.
 */
function readAction({ args, functionSignature, target, value }: v.InferOutput<typeof BodySchema>['actions'][number]) {
  const abi = parseAbi([functionSignature] as readonly string[]) as readonly AbiFunction[];
  const values = args.map((argument) => argument.value);
  // The ABI holds just the one parsed function, so no function name is needed to choose it. The
  // cast is there because the signature is known only at run time and can't be typed.
  const data = encodeFunctionData({ abi, args: values } as unknown as Parameters<typeof encodeFunctionData>[0]);
  return { to: target, data, value: BigInt(value) } satisfies SolverCall;
}
