/*
 * Maps the name of each restricted method to the valibot schema that its parameters must satisfy.
 * Given such a schema, `validateParams` returns the parameters with their defaults filled in, or
 * throws. Strict objects refuse unknown fields, while `wallet_moxel` is loose and keeps them, and
 * `moxel_getLocale` accepts anything. The path and coin checks run once the shape is known to be
 * right, and the casts then narrow the type, which a check alone does not do.
 */
import { ComponentOrElementStruct, InterfaceContextStruct } from '@nembra/moxel-content';
import * as v from 'valibot';
import { type DerivationPath, isCoinTypeAllowed, isDerivationPathAllowed } from '../derivationPaths';
import { JsonSchema, TextSchema } from '../values';

/** The id of the recovery phrase's keyring; absent for the primary phrase. */
const source = v.exactOptional(TextSchema);
/**
 * Both BIP-32 methods spread or take these fields into a strict object, so a field added here is
 * accepted by both.
 */
const derivation = { path: v.array(v.string()), curve: v.string(), source };
/**
 * `describeIssue` passes the message of a check on unchanged, so this text must not contain the
 * path itself.
 */
const REFUSAL = 'a path that no Moxel may have';
/**
 * The key may be absent, but not present as undefined. Both dialog forms are strict, so an `id`
 * together with `content` fits neither.
 */
const dialogType = v.exactOptional(v.picklist(['alert', 'confirmation']));
/**
 * Absent means true: `{ operation: 'get' }` comes out as `{ operation: 'get', encrypted: true }`.
 */
const encrypted = v.exactOptional(v.boolean(), true);

export const restrictedMethodSchemas = {
  moxel_getBip32Entropy: v.pipe(
    v.strictObject(derivation),
    v.check(({ path, curve }) => isDerivationPathAllowed({ path, curve }), REFUSAL),
  ) as v.GenericSchema<unknown, DerivationPath & { source?: string }>,
  moxel_getBip32PublicKey: v.pipe(
    v.strictObject({ ...derivation, compressed: v.exactOptional(v.boolean(), true) }),
    v.check(({ path, curve }) => isDerivationPathAllowed({ path, curve }), REFUSAL),
  ) as v.GenericSchema<unknown, DerivationPath & { source?: string; compressed: boolean }>,
  moxel_getBip44Entropy: v.strictObject({
    coinType: v.pipe(
      v.number(),
      v.check((coinType) => isCoinTypeAllowed(coinType), 'a coin that no Moxel may have'),
    ),
    source,
  }),
  moxel_getEntropy: v.strictObject({
    version: v.literal(1),
    salt: v.exactOptional(v.pipe(v.string(), v.maxLength(1_000))),
    source,
  }),
  moxel_manageAccounts: v.strictObject({ method: TextSchema, params: v.exactOptional(JsonSchema) }),
  /** Without a type, the content contains its own buttons. */
  moxel_dialog: v.union([
    v.strictObject({ type: dialogType, id: TextSchema }),
    v.strictObject({
      type: dialogType,
      content: ComponentOrElementStruct,
      context: v.exactOptional(InterfaceContextStruct),
    }),
  ]),
  moxel_notify: v.strictObject({
    message: TextSchema,
    /** The content that the notification opens. */
    detailedView: v.exactOptional(v.strictObject({ title: TextSchema, content: ComponentOrElementStruct })),
  }),
  moxel_manageState: v.variant('operation', [
    v.strictObject({ operation: v.picklist(['get', 'clear']), encrypted }),
    v.strictObject({
      operation: v.literal('update'),
      newState: v.record(v.string(), JsonSchema),
      encrypted,
      /** Resolve only after the state is on disk. */
      isUrgent: v.exactOptional(v.boolean(), false),
    }),
  ]),
  moxel_getLocale: v.unknown(),
  wallet_moxel: v.looseObject({
    moxelId: TextSchema,
    request: v.looseObject({ method: TextSchema, params: v.exactOptional(JsonSchema) }),
  }),
} as const;
