import { AddressSchema, HexChainIdSchema } from '@nembra/primitives';
import * as v from 'valibot';

const Text = v.pipe(v.string(), v.nonEmpty());

export const KravoApiConfigStruct = v.strictObject({ baseUrl: v.string() });
export type KravoApiConfig = v.InferOutput<typeof KravoApiConfigStruct>;

/** Undefined when the flag is not set. Throws for anything but a record with only a `baseUrl`. */
export const parseKravoApiConfig = (value: unknown): KravoApiConfig | undefined =>
  value === undefined || value === null ? undefined : v.parse(KravoApiConfigStruct, value);

export const StatusSchema = v.object({ status: Text });
export const AddressesSchema = v.array(v.object({ address: AddressSchema }));
export const UpgradesSchema = v.array(v.object({ address: AddressSchema, chainId: HexChainIdSchema, status: Text }));
export const VerificationSchema = v.object({ valid: v.boolean() });
export const IntentsSchema = v.array(v.object({ id: Text, chainId: HexChainIdSchema, kind: Text }));
export const WithdrawalSchema = v.object({ id: Text, status: Text });
export const ServiceDetailsSchema = v.array(
  v.object({
    chainId: HexChainIdSchema,
    /** The contract whose code the upgraded accounts run. */
    delegationContract: AddressSchema,
    /** The address that makes the calls which the accounts have authorised. */
    redeemer: AddressSchema,
  }),
);
