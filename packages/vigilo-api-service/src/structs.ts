/*
 * Schemas for the relay's answers, with the types derived from them so that the two cannot drift
 * apart. The objects are loose: unknown members are kept, and only those the code relies on are
 * checked.
 */
import { type Hex, isHex } from '@nembra/primitives';
import * as v from 'valibot';

const NetworkStruct = v.looseObject({
  // The name becomes part of the request's host.
  network: v.pipe(v.string(), v.regex(/^[a-z\d-]{1,63}$/)),
  confirmations: v.optional(v.boolean()),
  relayTransactions: v.optional(v.boolean()),
  smartTransactions: v.optional(v.boolean()),
  sendBundle: v.optional(v.boolean()),
  chainID: v.optional(v.number()),
});
export type VigiloNetwork = v.InferOutput<typeof NetworkStruct>;
export type VigiloNetworkFeature = 'confirmations' | 'relayTransactions' | 'smartTransactions' | 'sendBundle';

/** By decimal chain id. */
export const VigiloNetworkRegistryStruct = v.record(v.string(), NetworkStruct);
export type VigiloNetworkRegistry = v.InferOutput<typeof VigiloNetworkRegistryStruct>;

export const VigiloSimulationResponseStruct = v.looseObject({
  transactions: v.array(v.looseObject({ error: v.optional(v.string()) })),
});
export type VigiloSimulationResponse = v.InferOutput<typeof VigiloSimulationResponseStruct>;

/**
 * The uuid later becomes part of the status path, so an empty or overlong one is refused on
 * arrival.
 */
export const VigiloRelaySubmitResponseStruct = v.looseObject({
  uuid: v.pipe(v.string(), v.minLength(1), v.maxLength(200)),
});

/**
 * The hash may be absent, but if present it must be a hex string. The status accepts any string,
 * so a word outside VigiloSmartTransactionStatus still passes.
 */
export const VigiloSmartTransactionResponseStruct = v.looseObject({
  transactions: v.array(
    v.looseObject({
      hash: v.optional(v.custom<Hex>((value) => typeof value === 'string' && isHex(value))),
      status: v.string(),
      errorReason: v.nullish(v.string()),
    }),
  ),
});
export type VigiloSmartTransactionResponse = v.InferOutput<typeof VigiloSmartTransactionResponseStruct>;
