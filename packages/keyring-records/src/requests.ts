import * as v from 'valibot';
import { CaipAccountIdStruct, JsonRecordStruct, JsonStruct, UuidStruct } from './values';

export const OriginMetadataStruct = v.strictObject({ transport: v.string(), selfReportedOrigin: v.string() });

/** A request to the keyring of an account. */
export const KeyringRequestStruct = v.strictObject({
  id: UuidStruct,
  /** The chain, or an empty string. */
  scope: v.string(),
  account: UuidStruct,
  origin: v.string(),
  originMetadata: v.exactOptional(v.nullable(OriginMetadataStruct)),
  request: v.strictObject({
    method: v.string(),
    params: v.exactOptional(v.union([v.array(JsonStruct), JsonRecordStruct])),
  }),
});

/** The answer, or a promise of one that arrives later as an event. */
export const KeyringResponseStruct = v.variant('pending', [
  v.strictObject({
    pending: v.literal(true),
    redirect: v.exactOptional(
      v.strictObject({ message: v.exactOptional(v.string()), url: v.exactOptional(v.string()) }),
    ),
  }),
  v.strictObject({ pending: v.literal(false), result: JsonStruct }),
]);

export const ResolvedAccountAddressStruct = v.strictObject({ address: CaipAccountIdStruct });

export const PaginationStruct = v.strictObject({
  limit: v.number(),
  next: v.exactOptional(v.nullable(v.string())),
});

/** The wallet's own options, which the Moxel returns with the requested account. */
export const NembraOptionsStruct = v.strictObject({
  nembra: v.exactOptional(v.strictObject({ correlationId: UuidStruct })),
});
