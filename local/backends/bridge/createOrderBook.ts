/*
 * Checks signed orders against the quotes that they came from and fills them on the chain. No
 * timer runs here: an order moves on when it is submitted or looked up, as both end in `advance`,
 * which starts or repeats the fill and then reads its receipt. Orders stay in memory under their
 * hash, and each holds the promise of its current fill, which later calls share.
 */
import { IntentOrderStatus, type IntentOrderStatusResponse } from '@nembra/bridge-controller';
import { AddressSchema, isSameAddress } from '@nembra/primitives';
import * as v from 'valibot';
import { encodeFunctionData, type Hex, isHex, parseEventLogs, recoverAddress } from 'viem';
import { swapContracts } from '../../chain/swapPlaces';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';
import { readInput } from '../readInput';
import { settlementAbi } from './abis';
import { createQuoteDesk, type Issued } from './createQuoteDesk';
import { feeCollector } from './feeCollector';
import { findRoute } from './findRoute';
import { hashOrder, type OrderMessage } from './intents';
import { readReceipt } from './readReceipt';

const HexSchema = v.custom<Hex>(isHex);
const SubmissionSchema = v.object({
  id: HexSchema,
  srcChainId: v.number(),
  requestId: v.string(),
  userAddress: AddressSchema,
  signature: HexSchema,
});

type Order = {
  id: Hex;
  chainId: number;
  message: OrderMessage;
  issued: Issued;
  signature: Hex;
  /** The transaction that fills the order; undefined when the chain would refuse it now. */
  attempt?: Promise<Hex | undefined>;
};

/** Fills signed orders as soon as the pools can pay their minimum. */
export function createOrderBook(world: Surroundings) {
  const desk = world.use(createQuoteDesk);
  const orders = new Map<Hex, Order>();

  const fill = async ({ chainId, message, issued, signature }: Order): Promise<Hex | undefined> => {
    const chain = world.chain(chainId);
    const { sellToken, buyToken, sellAmount, buyAmount, receiver, validTo } = message;
    // The fee leaves the sold amount before the trade and goes to the collector as a cut: of
    // 1,000,000 sold with a fee of 8,750, the pools get 991,250.
    const amount = sellAmount - issued.fee;
    // The path is searched again because the pools can have changed since the quote. What still
    // binds is the signed `buyAmount`, passed on as the minimum.
    const { path } = await findRoute(world, { chainId, market: 0n, sellToken, buyToken, amount });
    const route = {
      market: 0n,
      path,
      amount,
      cuts: [{ to: feeCollector, amount: issued.fee }],
      lateCuts: [],
      minimum: buyAmount,
      recipient: receiver,
      deadline: BigInt(validTo),
    };
    const { settlement: to, router } = swapContracts;
    const args = [message, signature, router, route] as const;
    const data = encodeFunctionData({ abi: settlementAbi, functionName: 'fill', args });
    // Tries the call without sending it, so that a fill that would revert now costs no
    // transaction.
    const isPossible = await chain.call({ to, data }).then(
      () => true,
      () => false,
    );
    return isPossible ? world.sendAs('solver', { chainId, to, data, gas: 900_000n }) : undefined;
  };

  const advance = async (order: Order): Promise<IntentOrderStatusResponse> => {
    const { id, chainId, message } = order;
    const scenario = world.scenarioOf('bridge');
    // `validTo` counts seconds, `now` milliseconds.
    const isOver = message.validTo * 1000 < world.now();
    // `??=` makes concurrent calls wait for one fill instead of sending two. An expired order gets
    // no new attempt, but one that was already sent is still awaited and can end as filled.
    if (!isOver && scenario !== 'held' && scenario !== 'failed') order.attempt ??= fill(order);
    const txHash = await order.attempt;
    const receipt = txHash && (await readReceipt(world, { chainId, txHash }));
    if (receipt?.status === 'success') {
      const [filled] = parseEventLogs({ abi: settlementAbi, eventName: 'Filled', logs: receipt.logs });
      return { id, status: IntentOrderStatus.FILLED, txHash, amount: String(filled!.args.bought) };
    }
    // Sent but not mined yet: the attempt is kept, so that the next call looks for the same
    // transaction.
    if (txHash && !receipt) return { id, status: IntentOrderStatus.OPEN };
    // Try again later: the price can recover.
    order.attempt = undefined;
    if (isOver) return { id, status: IntentOrderStatus.EXPIRED };
    return { id, status: scenario === 'failed' ? IntentOrderStatus.CANCELLED : IntentOrderStatus.OPEN };
  };

  return {
    async submit(sent: unknown): Promise<IntentOrderStatusResponse> {
      const { id, srcChainId, requestId, userAddress, signature } = readInput(SubmissionSchema, sent);
      const issued = desk.find(requestId);
      const message = issued?.order;
      // The id must be the hash of the quoted message, so an order with another amount or receiver
      // is refused.
      if (!message || issued.ask.srcChainId !== srcChainId || hashOrder(srcChainId, message) !== id) {
        throw new RequestError(400, 'Nobody has quoted this order');
      }
      const signer = await recoverAddress({ hash: id, signature });
      if (!isSameAddress(signer, userAddress) || !isSameAddress(signer, issued.ask.walletAddress)) {
        throw new RequestError(400, 'The order was not signed by its account');
      }
      // A repeated submission goes on with the stored order and its running attempt.
      const order = orders.get(id) ?? { id, chainId: srcChainId, message, issued, signature };
      orders.set(id, order);
      return advance(order);
    },

    async find(id: string): Promise<IntentOrderStatusResponse | undefined> {
      const order = orders.get(id as Hex);
      return order && advance(order);
    },
  };
}
