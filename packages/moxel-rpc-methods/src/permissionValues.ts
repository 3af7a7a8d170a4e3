import { MoxelCaveatType } from '@nembra/moxel-utils';
import { type CaipChainId, CaipChainIdSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { isCoinTypeAllowed, isDerivationPathAllowed } from './derivationPaths';
import { JsonSchema, TextSchema } from './values';

/** The origins that may call a Moxel's "onRpcRequest". */
export type RpcOrigins = { dapps?: boolean; moxels?: boolean; allowedOrigins?: string[] };
export type KeyringOrigins = { allowedOrigins: string[] };
/** The names for which a Moxel's lookup is called; all names when absent. */
export type LookupMatchers = { tlds?: string[]; schemes?: string[] };
export type ProtocolScopes = Record<CaipChainId, { methods: string[]; notifications?: string[] }>;

const MOST_ENTRIES = 100;
const listOf = <Schema extends v.GenericSchema>(schema: Schema) => v.pipe(v.array(schema), v.maxLength(MOST_ENTRIES));
const filledListOf = <Schema extends v.GenericSchema>(schema: Schema) => v.pipe(listOf(schema), v.nonEmpty());

export const CronjobRequestSchema = v.strictObject({
  jsonrpc: v.exactOptional(v.literal('2.0')),
  id: v.exactOptional(v.union([v.string(), v.number(), v.null()])),
  method: TextSchema,
  params: v.exactOptional(v.union([v.array(JsonSchema), v.record(v.string(), JsonSchema)])),
});

/** The schema of each caveat's value. */
export const caveatSchemas: Readonly<Record<MoxelCaveatType, v.GenericSchema>> = {
  [MoxelCaveatType.MoxelIds]: v.pipe(
    v.record(v.string(), v.looseObject({})),
    v.check((value) => Object.keys(value).length > 0, 'no Moxel is named'),
  ),
  [MoxelCaveatType.PermittedDerivationPaths]: filledListOf(
    v.pipe(
      v.strictObject({ path: v.array(v.string()), curve: v.string() }),
      v.check((path) => isDerivationPathAllowed(path), 'a path that no Moxel may have'),
    ),
  ),
  [MoxelCaveatType.PermittedCoinTypes]: filledListOf(
    v.strictObject({
      coinType: v.pipe(
        v.number(),
        v.check((coinType) => isCoinTypeAllowed(coinType), 'a coin that no Moxel may have'),
      ),
    }),
  ),
  [MoxelCaveatType.MaxRequestTime]: v.pipe(v.number(), v.integer(), v.minValue(5_000), v.maxValue(180_000)),
  [MoxelCaveatType.ChainIds]: filledListOf(CaipChainIdSchema),
  [MoxelCaveatType.MoxelCronjob]: v.strictObject({
    jobs: filledListOf(
      v.union([
        v.strictObject({ expression: TextSchema, request: CronjobRequestSchema }),
        v.strictObject({ duration: TextSchema, request: CronjobRequestSchema }),
      ]),
    ),
  }),
  [MoxelCaveatType.TransactionOrigin]: v.boolean(),
  [MoxelCaveatType.SignatureOrigin]: v.boolean(),
  [MoxelCaveatType.RpcOrigin]: v.pipe(
    v.strictObject({
      dapps: v.exactOptional(v.boolean()),
      moxels: v.exactOptional(v.boolean()),
      allowedOrigins: v.exactOptional(listOf(TextSchema)),
    }),
    v.check(
      ({ dapps, moxels, allowedOrigins = [] }) => Boolean(dapps || moxels || allowedOrigins.length),
      'nobody may call the Moxel',
    ),
  ),
  [MoxelCaveatType.KeyringOrigin]: v.strictObject({ allowedOrigins: listOf(TextSchema) }),
  [MoxelCaveatType.LookupMatchers]: v.strictObject({
    tlds: v.exactOptional(filledListOf(TextSchema)),
    schemes: v.exactOptional(filledListOf(TextSchema)),
  }),
  [MoxelCaveatType.ProtocolScopes]: v.pipe(
    v.record(
      CaipChainIdSchema,
      v.strictObject({ methods: filledListOf(TextSchema), notifications: v.exactOptional(listOf(TextSchema)) }),
    ),
    v.check((value) => Object.keys(value).length > 0, 'no chain is named'),
  ),
};
