import { AddressSchema, HexChainIdSchema, isHex, QuantitySchema, rpcErrors } from '@nembra/primitives';
import * as v from 'valibot';
import type { SendCalls } from './types';
import { VERSION } from './types';

const DataSchema = v.custom<`0x${string}`>((value) => value === '0x' || isHex(value));
const CapabilitiesSchema = v.optional(
  v.record(
    v.string(),
    v.looseObject({
      optional: v.optional(v.boolean()),
      requiredAssets: v.optional(
        v.array(v.object({ address: AddressSchema, amount: QuantitySchema, standard: v.string() })),
      ),
    }),
  ),
);

/** The limit of EIP-5792: 4096 bytes in hex, with the prefix. */
const LONGEST_ID = 8194;

const SendCallsSchema = v.object({
  version: v.pipe(v.string(), v.startsWith('2.')),
  id: v.optional(v.pipe(v.string(), v.minLength(1), v.maxLength(LONGEST_ID))),
  from: v.optional(AddressSchema),
  chainId: HexChainIdSchema,
  calls: v.array(
    v.object({
      to: v.optional(AddressSchema),
      data: v.optional(DataSchema),
      value: v.optional(QuantitySchema),
      capabilities: CapabilitiesSchema,
    }),
  ),
  capabilities: CapabilitiesSchema,
  atomicRequired: v.optional(v.boolean()),
});

/** Only the recipient, data and value of each call are read: a page must not choose anything else. */
export function readSendCalls(params: unknown): SendCalls {
  const result = v.safeParse(SendCallsSchema, Array.isArray(params) ? params[0] : undefined);
  if (result.success) return result.output;
  const [issue] = result.issues;
  const path = v.getDotPath(issue);
  if (path === 'version') throw rpcErrors.invalidParams(`Version not supported: expected ${VERSION}`);
  throw rpcErrors.invalidParams(`Invalid params${path ? `: ${path}` : ''}`);
}
