/** A record that a QR device sends or receives: its type, and its content as CBOR. */
export type UniformResource = { type: string; cbor: Uint8Array };
