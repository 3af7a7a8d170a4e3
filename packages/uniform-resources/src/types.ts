/** What a QR device is told or tells: the name of a record, and the record itself in CBOR. */
export type UniformResource = { type: string; cbor: Uint8Array };
