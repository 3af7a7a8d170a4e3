/*
 * Turns the text parameters of a quote request into typed values with both assets resolved.
 * `readAsk` validates the query first and then looks up the two assets in parallel, each on its
 * own chain. An owner address that does not fit its chain throws a 400, whereas an unknown chain
 * or token gives undefined, so callers must handle both outcomes.
 */
import type { BridgeAsset } from '@nembra/bridge-controller';
import { AmountSchema, isNativeAddress, ZERO_ADDRESS } from '@nembra/primitives';
import * as v from 'valibot';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';
import { readInput } from '../readInput';
import { readList } from '../route';
import { findEnd } from './ends';

/**
 * "42161" becomes 42161. Text such as "abc" becomes NaN, which `v.number()` refuses.
 */
const NumberTextSchema = v.pipe(v.string(), v.transform(Number), v.number());
/**
 * Only these two spellings pass, and a missing flag counts as false.
 */
const FlagSchema = v.pipe(
  v.optional(v.picklist(['true', 'false']), 'false'),
  v.transform((text) => text === 'true'),
);
const ListSchema = v.pipe(v.optional(v.string()), v.transform(readList));

const QuerySchema = v.object({
  walletAddress: v.string(),
  destWalletAddress: v.string(),
  srcChainId: NumberTextSchema,
  destChainId: NumberTextSchema,
  srcTokenAddress: v.string(),
  destTokenAddress: v.string(),
  srcTokenAmount: AmountSchema,
  gasIncluded: FlagSchema,
  gasIncluded7702: FlagSchema,
  /** Slippage and fee are percentages. */
  slippage: v.optional(NumberTextSchema),
  fee: v.optional(NumberTextSchema),
  aggIds: ListSchema,
  bridgeIds: ListSchema,
});

/** A quote request, with both assets looked up on their chains. */
export type Ask = Omit<v.InferOutput<typeof QuerySchema>, 'srcTokenAmount'> & {
  srcAsset: BridgeAsset;
  destAsset: BridgeAsset;
  /** The whole amount to be sold, fees in this token included. */
  total: bigint;
};

/** Undefined when one of the two assets is unknown. */
export async function readAsk(world: Surroundings, sent: Record<string, string>): Promise<Ask | undefined> {
  // The amount is taken out of the query because `Ask` carries it as a bigint in `total`.
  const { srcTokenAmount, ...query } = readInput(QuerySchema, sent);
  const [srcAsset, destAsset] = await Promise.all([
    findAsset(world, query.srcChainId, query.srcTokenAddress, query.walletAddress),
    findAsset(world, query.destChainId, query.destTokenAddress, query.destWalletAddress),
  ]);
  // Compares asset ids, not addresses, because two chains can have the same address: the coins of
  // two chains are both at the zero address.
  if (!srcAsset || !destAsset || srcAsset.assetId === destAsset.assetId) return undefined;
  return { ...query, srcAsset, destAsset, total: BigInt(srcTokenAmount) };
}

async function findAsset(world: Surroundings, chainId: number, address: string, owner: string) {
  const end = findEnd(world, chainId);
  if (end && !end.isAddress(owner)) throw new RequestError(400, `${owner} is no address of chain ${chainId}`);
  // Maps each spelling of the native coin to the one that asset lists use. Both sides are in lower
  // case, so checksum capitals do not matter.
  const wanted = isNativeAddress(address) ? ZERO_ADDRESS : address.toLowerCase();
  return (await end?.listAssets(chainId))?.find((asset) => asset.address.toLowerCase() === wanted);
}
