import { type Hex, isHex } from '@nembra/primitives';
import * as v from 'valibot';

const HexSchema = v.custom<Hex>((value) => isHex(value));
export const MoneySchema = v.object({
  account: HexSchema,
  chainId: HexSchema,
  token: HexSchema,
  /** In smallest units. */
  amount: v.string(),
  /** What the account had before. Absent where no node has told it. */
  note: v.optional(v.object({ balance: v.string(), block: HexSchema })),
});
/** Money that is to reach an account. */
export type ExpectedMoney = v.InferOutput<typeof MoneySchema>;

/** By what the chains tell later how a payment has ended. */
export const ExpectationSchema = v.object({ arrival: v.optional(MoneySchema), refund: MoneySchema });
export type Expectation = v.InferOutput<typeof ExpectationSchema>;
