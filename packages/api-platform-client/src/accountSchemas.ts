import { type CaipChainId, type Hex, isCaipChainId } from '@nembra/primitives';
import * as v from 'valibot';
import { AddressSchema, AssetIdSchema, DecimalsSchema, detail, LabelSchema, usableEntries } from './tokenSchemas';

const ChainIdSchema = v.custom<CaipChainId>(isCaipChainId);
const WholeNumberSchema = v.pipe(v.string(), v.regex(/^\d+$/));
const lowerCaseHex = (digits: number) =>
  v.pipe(
    v.string(),
    v.regex(new RegExp(`^0x[\\da-fA-F]{${digits}}$`)),
    v.transform((text) => text.toLowerCase() as Hex),
  );
const unprocessedNetworks = v.optional(v.array(ChainIdSchema), []);

export const SupportedNetworksSchema = v.object({
  fullSupport: v.array(v.pipe(v.number(), v.safeInteger(), v.minValue(1))),
});

// One unusable entry spoils the whole answer: what is missing from it counts as sold.
export const BalancesSchema = v.object({
  balances: v.array(
    v.object({ accountId: v.string(), assetId: AssetIdSchema, balance: v.pipe(v.string(), v.regex(/^\d+(\.\d+)?$/)) }),
  ),
  unprocessedNetworks,
});
/** Balances are in whole units. */
export type AccountBalances = v.InferOutput<typeof BalancesSchema>;

const ValueTransferSchema = v.object({
  from: AddressSchema,
  to: AddressSchema,
  /** In smallest units. */
  amount: detail(WholeNumberSchema),
  decimal: detail(DecimalsSchema),
  symbol: detail(LabelSchema),
  name: detail(LabelSchema),
  contractAddress: detail(AddressSchema),
  tokenId: detail(WholeNumberSchema),
  /** "normal" and "internal" move the native coin; else the token's standard, such as "erc20". */
  transferType: v.string(),
});
export type ValueTransfer = v.InferOutput<typeof ValueTransferSchema>;

const AccountTransactionSchema = v.object({
  chainId: ChainIdSchema,
  hash: lowerCaseHex(64),
  /** In milliseconds since the epoch. */
  timestamp: v.pipe(v.number(), v.safeInteger(), v.minValue(0)),
  blockNumber: detail(v.number()),
  from: AddressSchema,
  /** Absent where a contract was created. */
  to: v.optional(AddressSchema),
  value: WholeNumberSchema,
  methodId: detail(lowerCaseHex(8)),
  nonce: detail(v.number()),
  isError: v.boolean(),
  gasUsed: WholeNumberSchema,
  effectiveGasPrice: WholeNumberSchema,
  valueTransfers: usableEntries(ValueTransferSchema),
});
export type AccountTransaction = v.InferOutput<typeof AccountTransactionSchema>;

export const TransactionsPageSchema = v.object({
  data: usableEntries(AccountTransactionSchema),
  pageInfo: v.object({ hasNextPage: v.boolean(), endCursor: v.optional(v.string()) }),
  unprocessedNetworks,
});
export type AccountTransactionsPage = v.InferOutput<typeof TransactionsPageSchema>;
