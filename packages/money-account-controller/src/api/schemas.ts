/*
 * Valibot schemas that check the API's answers and shape them into the types the rest of the
 * package works with. Keys that a schema does not name are removed from the output, so a new field
 * must be added here before callers can see it.
 */
import {
  AmountSchema,
  CountSchema,
  DecimalsSchema,
  detail,
  type Hex,
  HexChainIdSchema,
  isHex,
  LabelSchema,
  TimeMsSchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import type { MoneyApiActivity, MoneyHistoryPage, MoneyInterest, MoneyPositions, MoneyRateHistory } from '../types';

/** The amounts are only strings here; `assertValidBalanceAmounts` checks them and their sum. */
export const PositionsSchema: v.GenericSchema<unknown, MoneyPositions> = v.object({
  balance: v.nullish(
    v.object({ kusd_balance: v.string(), vkusd_value_in_kusd: v.string(), total_balance: v.string() }),
  ),
});

export const InterestSchema: v.GenericSchema<unknown, MoneyInterest> = v.object({ interest: AmountSchema });

/**
 * The length of 66 is '0x' plus the 64 hex digits of a 32-byte hash. Whichever member of the union
 * accepts the amount, `String` makes the result a string, so consumers handle a single type.
 */
const ActivitySchema: v.GenericSchema<unknown, MoneyApiActivity> = v.object({
  hash: v.custom<Hex>((value) => isHex(value) && value.length === 66),
  time: TimeMsSchema,
  kind: v.pipe(v.string(), v.nonEmpty()),
  amount: v.pipe(v.union([AmountSchema, CountSchema]), v.transform(String)),
  token: v.object({ symbol: LabelSchema, decimals: DecimalsSchema }),
  chainId: HexChainIdSchema,
});

/** A page of the history, from the back end or from the cache. Invalid items are skipped. */
export const MoneyHistoryPageSchema: v.GenericSchema<unknown, MoneyHistoryPage> = v.object({
  items: usableEntries(ActivitySchema),
  nextCursor: detail(v.pipe(v.string(), v.nonEmpty())),
}) as never;

export const RateHistorySchema: v.GenericSchema<unknown, MoneyRateHistory> = v.object({
  rates: usableEntries(v.object({ time: TimeMsSchema, rate: AmountSchema })),
});
