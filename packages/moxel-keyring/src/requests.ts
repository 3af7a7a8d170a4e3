/*
 * Derives shorter forms of the keyring request, as schemas and as functions that leave out the
 * same fields. A request should pass through the function that matches the schema, since the
 * strict schemas reject a leftover field.
 */
import type { KeyringRequest } from '@nembra/keyring-controller';
import { KeyringRequestStruct, KeyringResponseStruct } from '@nembra/keyring-records';
import * as v from 'valibot';

/** The request formats that older Moxels know. They refuse any additional field. */
export const KeyringRequestWithoutOriginMetadataStruct = v.strictObject(
  v.omit(KeyringRequestStruct, ['originMetadata']).entries,
);
export const KeyringRequestWithoutOriginStruct = v.strictObject(
  v.omit(KeyringRequestStruct, ['origin', 'originMetadata']).entries,
);
/**
 * The same schema under another name; nothing is removed from the response.
 */
export const KeyringResponseWithoutOriginStruct = KeyringResponseStruct;
export const SubmitRequestResponseV1Struct = KeyringResponseWithoutOriginStruct;

export function toKeyringRequestWithoutOriginMetadata({
  originMetadata: _metadata,
  ...request
}: KeyringRequest): Omit<KeyringRequest, 'originMetadata'> {
  return request;
}

export function toKeyringRequestWithoutOrigin(
  request: KeyringRequest,
): Omit<KeyringRequest, 'origin' | 'originMetadata'> {
  // Builds on the function above, so `originMetadata` is already gone. The caller's request stays
  // unchanged.
  const { origin: _origin, ...rest } = toKeyringRequestWithoutOriginMetadata(request);
  return rest;
}
