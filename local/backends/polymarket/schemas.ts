import * as v from 'valibot';
import { getAddress, type Hex, isAddress, isHex } from 'viem';

export const AddressSchema = v.pipe(
  v.string(),
  v.check((text) => isAddress(text, { strict: false })),
  v.transform((text) => getAddress(text)),
);
export const HexSchema = v.custom<Hex>((value) => isHex(value));
/** Unsigned integers of up to 256 bits, as decimal text. */
export const WholeSchema = v.pipe(
  v.string(),
  v.regex(/^\d{1,78}$/),
  v.transform((text) => BigInt(text)),
);
