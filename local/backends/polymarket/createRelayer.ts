/*
 * Sends transactions on behalf of deposit wallets and offers a proxy in front of that service and
 * the order desk. `submit` validates a request, tries it out and answers at once with an id, while
 * `carryOut` sends it in the background and updates the stored record that clients poll. A wallet
 * has at most one transaction under way, which the `busy` set enforces. The proxy's order route
 * goes in strict sequence: approvals first, then the order, then the fee once the order is
 * settled.
 */
import { randomUUID } from 'node:crypto';
import * as v from 'valibot';
import { type Address, encodeFunctionData, type Hex, isAddress } from 'viem';
import { POLYGON, polymarketContracts, predictFees } from '../../chain/polymarketContracts';
import { RequestError } from '../../http';
import type { Answer, Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import { depositWalletAbi, depositWalletFactoryAbi, permit2Abi } from './abis';
import type { createOrderDesk } from './createOrderDesk';
import { AddressSchema, HexSchema, WholeSchema } from './schemas';

/**
 * The type decides which fields are required: creating a wallet needs no signature, while running
 * its calls does.
 */
const SubmittedSchema = v.variant('type', [
  v.object({ type: v.literal('WALLET-CREATE'), from: AddressSchema, to: AddressSchema }),
  v.object({
    type: v.literal('WALLET'),
    from: AddressSchema,
    to: AddressSchema,
    nonce: WholeSchema,
    signature: HexSchema,
    depositWalletParams: v.object({
      depositWallet: AddressSchema,
      deadline: WholeSchema,
      calls: v.array(v.object({ target: AddressSchema, value: WholeSchema, data: HexSchema })),
    }),
  }),
]);

/**
 * A relayer request packed into the body of a request to the proxy.
 */
const DescribedSchema = v.object({
  path: v.string(),
  method: v.picklist(['GET', 'POST']),
  query: v.optional(v.record(v.string(), v.string())),
  body: v.optional(v.unknown()),
});

/**
 * Only the extras are checked here. The order's own fields pass through and are checked by the
 * order desk.
 */
const OrderExtrasSchema = v.looseObject({
  /** A call that the proxy submits before the order, for example for missing approvals. */
  allowancesTx: v.optional(v.object({ to: AddressSchema, data: HexSchema })),
  executor: v.optional(AddressSchema),
  feeAuthorization: v.optional(
    v.object({
      type: v.literal('safe-permit2'),
      authorization: v.object({
        permit: v.object({
          permitted: v.object({ token: AddressSchema, amount: WholeSchema }),
          nonce: WholeSchema,
          deadline: WholeSchema,
        }),
        spender: AddressSchema,
        signature: HexSchema,
      }),
    }),
  ),
});

/** `transactionHash` is empty until the transaction is sent. */
export type RelayerTransaction = {
  transactionID: string;
  transactionHash: Hex | '';
  from: Address;
  /**
   * The factory when a wallet is created, otherwise the wallet itself.
   */
  to: Address;
  proxyAddress: Address;
  type: 'WALLET' | 'WALLET-CREATE';
  /**
   * Goes from STATE_NEW to STATE_EXECUTED when sent, then to STATE_CONFIRMED or STATE_FAILED by
   * the receipt.
   */
  state: 'STATE_NEW' | 'STATE_EXECUTED' | 'STATE_MINED' | 'STATE_CONFIRMED' | 'STATE_FAILED' | 'STATE_INVALID';
  createdAt: string;
  updatedAt: string;
};

/**
 * Used for both the trial call and the real transaction, so both run under the same limit.
 */
const GAS = 8_000_000n;

/** Submits the signed calls of deposit wallets, and pays the gas. */
export function createRelayer(world: Surroundings, orderDesk: ReturnType<typeof createOrderDesk>) {
  const transactions = new Map<string, RelayerTransaction>();
  const busy = new Set<Address>();
  const chain = () => world.chain(POLYGON);
  // The factory knows the address before the wallet exists, so this also works for owners without
  // one.
  const walletOf = (owner: Address) =>
    chain().readContract({
      address: polymarketContracts.depositWalletFactory,
      abi: depositWalletFactoryAbi,
      functionName: 'walletOf',
      args: [owner],
    });
  // An address without code may give undefined or '0x', and both count as not deployed.
  const isDeployed = async (address: Address) => ((await chain().getCode({ address })) ?? '0x') !== '0x';

  const submit = async (body: unknown): Promise<Partial<RelayerTransaction>> => {
    const wish = readInput(SubmittedSchema, body);
    // Both types have to name the factory, even though a WALLET request is then sent to the
    // wallet.
    if (wish.to !== polymarketContracts.depositWalletFactory) throw new RequestError(400, 'invalid to address');
    const wallet = await walletOf(wish.from);
    if (busy.has(wallet) || world.scenarioOf('polymarket') === 'wallet-busy')
      throw new RequestError(429, 'wallet busy');

    let sending: { to: Address; data: Hex };
    if (wish.type === 'WALLET-CREATE') {
      if (await isDeployed(wallet)) throw new RequestError(400, 'wallet already deployed');
      const data = encodeFunctionData({ abi: depositWalletFactoryAbi, functionName: 'deploy', args: [wish.from] });
      sending = { to: wish.to, data };
    } else {
      const { depositWallet, deadline, calls } = wish.depositWalletParams;
      if (depositWallet !== wallet) throw new RequestError(400, 'the wallet is not that of the sender');
      if (!(await isDeployed(wallet))) throw new RequestError(400, 'wallet not deployed');
      // The deadline is in seconds and Date.now() in milliseconds.
      if (Number(deadline) < Date.now() / 1000) throw new RequestError(400, 'deadline expired');
      const args = [wish.nonce, deadline, calls, wish.signature] as const;
      sending = { to: wallet, data: encodeFunctionData({ abi: depositWalletAbi, functionName: 'execute', args }) };
      // Tries the call without sending it, so a refusal by the wallet comes back at once as a 400
      // with its reason instead of as a failed transaction later.
      const refusal = await chain()
        .call({ ...sending, gas: GAS })
        .then(() => undefined, readReason);
      if (refusal) throw new RequestError(400, refusal);
    }
    // Checked again because another request may have taken the wallet during the waits above.
    // Nothing waits between this check and the `add`, so only one request can win.
    if (busy.has(wallet)) throw new RequestError(429, 'wallet busy');
    busy.add(wallet);

    const now = new Date(world.now()).toISOString();
    const record: RelayerTransaction = {
      transactionID: randomUUID(),
      transactionHash: '',
      from: wish.from,
      to: sending.to,
      proxyAddress: wallet,
      type: wish.type,
      state: 'STATE_NEW',
      createdAt: now,
      updatedAt: now,
    };
    transactions.set(record.transactionID, record);
    // Not awaited, so the client gets the id before the transaction is mined. `carryOut` catches
    // its own errors, and the wallet is freed however it ends.
    carryOut(record, sending).finally(() => busy.delete(wallet));
    const { transactionID, state, transactionHash } = record;
    return { transactionID, state, transactionHash };
  };

  const carryOut = async (record: RelayerTransaction, sending: { to: Address; data: Hex }) => {
    // Changes the stored record in place, which is how GET /transaction sees the progress.
    const note = (change: Partial<RelayerTransaction>) =>
      Object.assign(record, change, { updatedAt: new Date(world.now()).toISOString() });
    try {
      const hash = await world.sendAs('polymarket-relayer', { chainId: POLYGON, ...sending, gas: GAS });
      // Noted before the receipt arrives, so a client can already follow the hash.
      note({ state: 'STATE_EXECUTED', transactionHash: hash });
      const { status } = await chain().waitForTransactionReceipt({ hash });
      note({ state: status === 'success' ? 'STATE_CONFIRMED' : 'STATE_FAILED' });
    } catch {
      // If the failure came after sending, the record keeps its hash.
      note({ state: 'STATE_FAILED' });
    }
  };

  /** The routes of the relayer. */
  const serve = endpoints({
    'GET /nonce': async ({ query }) => {
      if (!isAddress(query.address ?? '')) throw new RequestError(400, 'invalid address');
      const address = await walletOf(query.address as Address);
      // A wallet that isn't deployed has no contract to ask, and its first nonce is 0.
      const nonce = (await isDeployed(address))
        ? await chain().readContract({ address, abi: depositWalletAbi, functionName: 'nonce' })
        : 0n;
      return { body: { nonce: String(nonce) } };
    },
    'POST /submit': async ({ body }) => ({ body: await submit(body) }),
    /** Answers a list with one transaction, or an empty list. */
    'GET /transaction': ({ query }) => {
      const found = transactions.get(query.id ?? '');
      return { body: found ? [found] : [] };
    },
    'GET /deployed': async ({ query }) => {
      if (!isAddress(query.address ?? '')) throw new RequestError(400, 'invalid address');
      return { body: { deployed: await isDeployed(query.address as Address) } };
    },
  });

  // Returns only after the transaction has succeeded, so the next step can build on its effects.
  const send = async (name: string, sending: { to: Address; data: Hex }) => {
    const hash = await world.sendAs(name, { chainId: POLYGON, ...sending });
    const { status } = await chain().waitForTransactionReceipt({ hash });
    if (status !== 'success') throw new Error('it was undone');
  };

  /** The routes of the product's own proxy before the order book and the relayer. */
  const serveProxy = endpoints({
    'POST /transaction': async (request) => {
      const { path, method, query = {}, body } = readInput(DescribedSchema, request.body);
      const search = new URLSearchParams(query);
      try {
        // Runs the unpacked request through the relayer's own routes in memory, keeping the
        // remaining fields of the outer request.
        return await serve({ ...request, path, method, query, search, body });
      } catch (error) {
        // Only refusals become an answer. Unexpected errors go on to the caller.
        if (error instanceof RequestError) return { body: { error: error.message } };
        throw error;
      }
    },
    'POST /order': async ({ body, headers }): Promise<Answer> => {
      const { allowancesTx, executor, feeAuthorization } = readInput(OrderExtrasSchema, body);
      // Takes the extras out of the raw body rather than using the validated values, because the
      // rest is turned back into text for the signature check. Its keys and values have to stay as
      // the client wrote them.
      const { allowancesTx: _, executor: __, feeAuthorization: ___, ...order } = Object(body);
      const fee = feeAuthorization?.authorization;
      // The authorisation has to name the venue's executor as spender, and an executor given
      // beside it has to be the same.
      if (fee && (fee.spender !== predictFees.executor || (executor && executor !== fee.spender))) {
        return refuse('the fee is authorised for somebody else');
      }
      try {
        // Has to be mined before the order is posted, since the order desk reads the allowance
        // from the chain.
        if (allowancesTx) await send('polymarket-relayer', allowancesTx);
      } catch {
        return refuse('the approvals could not be given');
      }
      // The owner's signature covers only the order, not the rest of the request.
      const posted = await orderDesk
        .post({ body: order, text: JSON.stringify(order), headers })
        .catch((error) =>
          error instanceof RequestError ? refuse(error.message, error.status) : Promise.reject(error),
        );
      // A refusal has no `answer` field and is returned as it is. No fee is drawn then.
      if (!('answer' in posted)) return posted;
      const { answer, record, settled } = posted;
      const drawFee = async () => {
        if (!fee) return;
        const { permit, signature } = fee;
        // Charges only for the filled part, rounded down: with 100,000 authorised and 7 of 10
        // dollars filled, 70,000 is drawn. The order desk has already refused maker amounts of
        // zero, so the division can't fail.
        const requestedAmount = (permit.permitted.amount * record.fill.making) / record.makerAmount;
        const args = [permit, { to: predictFees.collector, requestedAmount }, record.maker, signature] as const;
        const data = encodeFunctionData({ abi: permit2Abi, functionName: 'permitTransferFrom', args });
        await send('polymarket-fees', { to: polymarketContracts.permit2, data });
      };
      // A failed fee payment doesn't cancel the order.
      const paid = settled.then(drawFee).catch(console.error);
      // A matched order is answered after its fee payment has ended. A delayed one is answered at
      // once, and its fee follows after the settlement.
      if (answer.status === 'matched') await paid;
      return { body: answer };
    },
  });
  return { serve, serveProxy };
}

/**
 * The shape of a failed order, so clients find `success` and `errorMsg` in refusals too.
 */
const refuse = (errorMsg: string, status = 400): Answer => ({ status, body: { success: false, errorMsg } });

function readReason(error: unknown): string {
  // `Object` turns null or undefined into an empty object, so whatever was thrown can be taken
  // apart. The details come first, then the short message, then a general text.
  const { shortMessage, details } = Object(error);
  return String(details ?? shortMessage ?? 'the wallet refuses this');
}
