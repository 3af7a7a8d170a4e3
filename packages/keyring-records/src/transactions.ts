import { CaipChainIdSchema, DecimalAmountSchema, detail, LabelSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { KeyringTransactionType, TransactionStatus } from './methods';
import { CaipAssetTypeStruct, oneOf, UuidStruct } from './values';

const TimeInSecondsStruct = v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(100_000_000_000));
const AssetAmountStruct = v.object({
  fungible: v.literal(true),
  type: CaipAssetTypeStruct,
  /** On some chains whoever makes a token names it as they like. */
  unit: v.fallback(LabelSchema, ''),
  /** In whole units. */
  amount: DecimalAmountSchema,
});
/** Empty where something else stands in the place of an address, which would be read as one. */
const ShownAddressStruct = v.fallback(v.pipe(v.string(), v.regex(/^[-.%\w]{1,128}$/)), '');
const ParticipantStruct = v.object({ address: ShownAddressStruct, asset: detail(v.nullable(AssetAmountStruct)) });

/** A transaction of an account on a chain other than Ethereum's, as its Moxel tells of it. */
export const KeyringTransactionStruct = v.object({
  /** The chain's own: a hash or signature. */
  id: v.pipe(v.string(), v.nonEmpty(), v.maxLength(200)),
  chain: CaipChainIdSchema,
  account: UuidStruct,
  status: oneOf(TransactionStatus),
  /** In seconds; null while no block has it. */
  timestamp: detail(v.nullable(TimeInSecondsStruct)),
  type: v.fallback(oneOf(KeyringTransactionType), KeyringTransactionType.Unknown),
  from: v.fallback(usableEntries(ParticipantStruct), []),
  to: v.fallback(usableEntries(ParticipantStruct), []),
  fees: v.fallback(usableEntries(v.object({ type: v.picklist(['base', 'priority']), asset: AssetAmountStruct })), []),
});
export type KeyringTransaction = v.InferOutput<typeof KeyringTransactionStruct>;

/** A page of them, the newest first, and where the next one begins. */
export const KeyringTransactionPageStruct = v.object({
  data: usableEntries(KeyringTransactionStruct),
  next: v.fallback(v.nullable(v.string()), null),
});

/** What a Moxel tells of transactions, without those that cannot be read. */
export function readKeyringTransactions(told: unknown): KeyringTransaction[] {
  return v.parse(v.fallback(usableEntries(KeyringTransactionStruct), []), told);
}
