import { CaipChainIdSchema, DecimalAmountSchema, detail, LabelSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { KeyringTransactionType, TransactionStatus } from './methods';
import { CaipAssetTypeStruct, oneOf, UuidStruct } from './values';

const TimeInSecondsStruct = v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(100_000_000_000));
const AssetAmountStruct = v.object({
  fungible: v.literal(true),
  type: CaipAssetTypeStruct,
  /** On some chains a token's creator can choose any name. */
  unit: v.fallback(LabelSchema, ''),
  /** In whole units. */
  amount: DecimalAmountSchema,
});
/** Any other text in place of an address would be shown as one, so it is replaced by an empty string. */
const ShownAddressStruct = v.fallback(v.pipe(v.string(), v.regex(/^[-.%\w]{1,128}$/)), '');
const ParticipantStruct = v.object({ address: ShownAddressStruct, asset: detail(v.nullable(AssetAmountStruct)) });

/** A transaction on a non-EVM chain, as the account's Moxel reports it. */
export const KeyringTransactionStruct = v.object({
  /** The chain's own id: a hash or a signature. */
  id: v.pipe(v.string(), v.nonEmpty(), v.maxLength(200)),
  chain: CaipChainIdSchema,
  account: UuidStruct,
  status: oneOf(TransactionStatus),
  /** In seconds; null until the transaction is in a block. */
  timestamp: detail(v.nullable(TimeInSecondsStruct)),
  type: v.fallback(oneOf(KeyringTransactionType), KeyringTransactionType.Unknown),
  from: v.fallback(usableEntries(ParticipantStruct), []),
  to: v.fallback(usableEntries(ParticipantStruct), []),
  fees: v.fallback(usableEntries(v.object({ type: v.picklist(['base', 'priority']), asset: AssetAmountStruct })), []),
});
export type KeyringTransaction = v.InferOutput<typeof KeyringTransactionStruct>;

/** A page of transactions, newest first, with the start of the next one. */
export const KeyringTransactionPageStruct = v.object({
  data: usableEntries(KeyringTransactionStruct),
  next: v.fallback(v.nullable(v.string()), null),
});

/** Reads a Moxel's transactions, and leaves out unreadable ones. */
export function readKeyringTransactions(told: unknown): KeyringTransaction[] {
  return v.parse(v.fallback(usableEntries(KeyringTransactionStruct), []), told);
}
