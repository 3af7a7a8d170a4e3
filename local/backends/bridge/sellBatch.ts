import type { BatchSellTradesResponse, EvmTransactionData } from '@nembra/bridge-controller';
import { AddressSchema, isSameAddress } from '@nembra/primitives';
import * as v from 'valibot';
import { type Address, encodeFunctionData, erc20Abi, toHex } from 'viem';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';
import { readInput } from '../readInput';
import { createFeeDesk } from '../vigilo/FeeDesk';
import { createQuoteDesk } from './createQuoteDesk';

const RequestSchema = v.object({
  walletAddress: AddressSchema,
  quotes: v.pipe(v.array(v.object({ quoteId: v.string() })), v.minLength(1)),
  gasIncluded: v.boolean(),
  gasIncluded7702: v.boolean(),
});

const TRANSFER_GAS = 80_000;

/**
 * Combines several quotes of one account into one batch. The bought token pays for the gas, where the relays accept
 * it.
 */
export async function sellBatch(world: Surroundings, sent: unknown): Promise<BatchSellTradesResponse> {
  const desk = world.use(createQuoteDesk);
  const fees = world.use(createFeeDesk);
  const { walletAddress, quotes, ...wanted } = readInput(RequestSchema, sent);
  const sold = quotes.map(({ quoteId }) => desk.find(quoteId));
  const [first] = sold;
  const isOneAccount = sold.every(
    (issued) =>
      issued &&
      !issued.order &&
      isSameAddress(issued.ask.walletAddress, walletAddress) &&
      issued.ask.srcChainId === first?.ask.srcChainId &&
      issued.ask.destAsset.assetId === first.ask.destAsset.assetId,
  );
  if (!first || !isOneAccount) throw new RequestError(400, 'These quotes make no batch');

  const { srcChainId: chainId, destAsset } = first.ask;
  const token = destAsset.address as Address;
  const calls = sold.flatMap((issued) => {
    const { approval, trade } = issued!.response;
    return [
      ...(approval ? [{ ...(approval as EvmTransactionData), type: 'approval' as const }] : []),
      { ...(trade as EvmTransactionData), type: 'trade' as const },
    ];
  });
  const ways = fees.findWays(chainId, wanted);
  const isSponsored = fees.isSponsored(chainId);
  const isForRelay = (ways.gasIncluded || ways.gasIncluded7702) && (isSponsored || fees.accepts(chainId, token));
  const gas = calls.reduce((sum, { gasLimit }) => sum + (gasLimit ?? 0), TRANSFER_GAS);
  const price = await fees.priceGas({ chainId, token, decimals: destAsset.decimals, gas: BigInt(gas) });
  const transfer = {
    chainId,
    from: walletAddress,
    to: token,
    value: '0x0' as const,
    data: encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [fees.collector, price.amount] }),
    gasLimit: TRANSFER_GAS,
    type: 'transfer' as const,
  };
  const isPaid = isForRelay && !isSponsored;
  const limits = {
    maxFeePerGas: toHex(price.maxFeePerGas),
    maxPriorityFeePerGas: toHex(price.maxPriorityFeePerGas),
  };
  return {
    transactions: [...calls, ...(isPaid ? [transfer] : [])].map((call) => ({ ...call, ...limits })),
    fee: isPaid ? { asset: destAsset, amount: String(price.amount) } : undefined,
    gasIncluded: isForRelay && ways.gasIncluded,
    gasIncluded7702: isForRelay && ways.gasIncluded7702,
    gasSponsored: isForRelay && isSponsored,
  };
}
