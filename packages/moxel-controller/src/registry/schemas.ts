import { TimeMsSchema } from '@nembra/primitives';
import * as v from 'valibot';

const TextSchema = v.pipe(v.string(), v.maxLength(2_000));
const ReasonSchema = v.object({ explanation: v.optional(TextSchema), infoUrl: v.optional(TextSchema) });

/** One invalid entry makes the whole database invalid, so that no block gets lost. */
export const RegistryDatabaseSchema = v.object({
  /** When the list was created. An older list also has a valid signature, and must not lift a block. */
  createdAt: v.optional(TimeMsSchema),
  verifiedMoxels: v.record(
    v.string(),
    v.object({
      metadata: v.optional(
        v.object({
          name: v.optional(TextSchema),
          category: v.optional(TextSchema),
          summary: v.optional(TextSchema),
          website: v.optional(TextSchema),
        }),
      ),
      versions: v.record(
        v.string(),
        v.object({ checksum: TextSchema, clientVersions: v.optional(v.record(v.string(), TextSchema)) }),
      ),
    }),
  ),
  blockedMoxels: v.array(
    v.union([
      v.object({ id: TextSchema, versionRange: TextSchema, reason: v.optional(ReasonSchema) }),
      v.object({ checksum: TextSchema, reason: v.optional(ReasonSchema) }),
    ]),
  ),
});
export type RegistryDatabase = v.InferOutput<typeof RegistryDatabaseSchema>;
