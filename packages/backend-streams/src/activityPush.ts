import type { BalancePushEntry } from '@nembra/assets-controller';
import { areAddressesEqual, CaipChainIdSchema, CountSchema, detail, type Hex } from '@nembra/primitives';
import * as v from 'valibot';

const PushSchema = v.object({
  address: v.string(),
  chain: CaipChainIdSchema,
  /** The block after which the balances were read. */
  block: CountSchema,
  hash: detail(
    v.pipe(
      v.string(),
      v.regex(/^0x[\da-f]{64}$/i),
      v.transform((hash) => hash as Hex),
    ),
  ),
  updates: v.fallback(v.array(v.unknown()), []),
});

const EntrySchema = v.object({ asset: v.looseObject({ type: v.string() }), postBalance: v.looseObject({}) });

export type ActivityPush = Omit<v.InferOutput<typeof PushSchema>, 'updates'> & {
  updates: { assetId: string; entry: BalancePushEntry }[];
};

/** Parses a push. Undefined if it is invalid or concerns another account. */
export function readActivityPush(data: unknown, address: string): ActivityPush | undefined {
  const { success, output } = v.safeParse(PushSchema, data);
  if (!success || !areAddressesEqual(output.address, address)) return undefined;
  const updates = output.updates.flatMap((update) => {
    const entry = v.safeParse(EntrySchema, update);
    if (!entry.success) return [];
    const assetId = entry.output.asset.type.toLowerCase();
    // Drop balances of other chains than the push's own.
    return assetId.startsWith(`${output.chain}/`) ? { assetId, entry: entry.output } : [];
  });
  return { ...output, updates };
}
