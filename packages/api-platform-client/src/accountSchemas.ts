import {
  AddressSchema,
  AmountSchema,
  AssetIdSchema,
  CaipChainIdSchema,
  ChainNumberSchema,
  CountSchema,
  DecimalAmountSchema,
  DecimalsSchema,
  detail,
  type Hex,
  LabelSchema,
  PriceSchema,
  TimeMsSchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';

const lowerCaseHex = (digits: number) =>
  v.pipe(
    v.string(),
    v.regex(new RegExp(`^0x[\\da-fA-F]{${digits}}$`)),
    v.transform((text) => text.toLowerCase() as Hex),
  );
/** An EVM chain may also be named by its number, as in the list of supported networks. */
const NetworkSchema = v.union([
  CaipChainIdSchema,
  v.pipe(
    ChainNumberSchema,
    v.transform((chainId) => `eip155:${chainId}` as const),
  ),
]);
const unprocessedNetworks = v.optional(usableEntries(NetworkSchema), []);

export const SupportedNetworksSchema = v.object({
  fullSupport: usableEntries(ChainNumberSchema),
});

export const ActiveNetworksSchema = v.object({
  accounts: usableEntries(v.object({ address: AddressSchema, activeChains: usableEntries(ChainNumberSchema) })),
});

// Keep an invalid entry as a gap instead of dropping it: a missing asset would count as sold.
export const BalancesSchema = v.object({
  balances: v.array(
    detail(v.object({ accountId: v.string(), assetId: AssetIdSchema, balance: detail(DecimalAmountSchema) })),
  ),
  unprocessedNetworks,
});
/** Balances are in whole units. */
export type AccountBalances = v.InferOutput<typeof BalancesSchema>;

const CategorisedSchema = v.object({
  accountId: v.string(),
  balances: v.array(
    detail(v.object({ category: v.string(), assetId: AssetIdSchema, balance: detail(DecimalAmountSchema) })),
  ),
});

/**
 * The newer format groups balances by account and separates positions from tokens. Only the tokens are read, and
 * converted to the older format.
 */
export const CategorisedBalancesSchema: v.GenericSchema<unknown, AccountBalances> = v.pipe(
  v.object({ accounts: v.array(detail(CategorisedSchema)), unprocessedNetworks }),
  v.transform(({ accounts, ...answer }) => ({
    ...answer,
    balances: accounts.flatMap((account) => {
      if (!account) return [undefined];
      const { accountId } = account;
      return account.balances.flatMap((entry) => {
        if (!entry) return [undefined];
        const { category, assetId, balance } = entry;
        return category === 'token' ? [{ accountId, assetId, balance }] : [];
      });
    }),
  })),
);

const ValueTransferSchema = v.object({
  from: AddressSchema,
  to: AddressSchema,
  /** In smallest units. */
  amount: detail(AmountSchema),
  decimal: detail(DecimalsSchema),
  symbol: detail(LabelSchema),
  name: detail(LabelSchema),
  contractAddress: detail(AddressSchema),
  tokenId: detail(AmountSchema),
  /** "normal" and "internal" for the native coin, otherwise the token's standard, such as "erc20". */
  transferType: v.string(),
});
export type ValueTransfer = v.InferOutput<typeof ValueTransferSchema>;

const AccountTransactionSchema = v.object({
  chainId: CaipChainIdSchema,
  hash: lowerCaseHex(64),
  /** In milliseconds since the epoch. */
  timestamp: TimeMsSchema,
  blockNumber: detail(CountSchema),
  from: AddressSchema,
  /** Absent for the creation of a contract. */
  to: v.optional(AddressSchema),
  value: AmountSchema,
  methodId: detail(lowerCaseHex(8)),
  nonce: detail(CountSchema),
  isError: v.boolean(),
  gasUsed: AmountSchema,
  effectiveGasPrice: AmountSchema,
  valueTransfers: usableEntries(ValueTransferSchema),
});
export type AccountTransaction = v.InferOutput<typeof AccountTransactionSchema>;

export const TransactionsPageSchema = v.object({
  data: usableEntries(AccountTransactionSchema),
  pageInfo: v.object({ hasNextPage: v.boolean(), endCursor: v.optional(v.string()) }),
  unprocessedNetworks,
});

const HttpUrlSchema = v.pipe(v.string(), v.regex(/^https?:\/\//));

/** A position in a DeFi protocol. */
const DeFiPositionSchema = v.object({
  /** The account id from the request. */
  accountId: v.string(),
  /** All positions in one protocol on one chain share this id. */
  groupId: v.string(),
  protocolName: LabelSchema,
  protocolImage: detail(HttpUrlSchema),
  chainId: CaipChainIdSchema,
  poolAddress: v.string(),
  assetId: v.string(),
  positionType: v.picklist(['supply', 'stake', 'borrow', 'reward']),
  name: LabelSchema,
  symbol: LabelSchema,
  tokenImage: detail(HttpUrlSchema),
  /** In whole units. */
  balance: DecimalAmountSchema,
  /** In the requested currency, never negative. Absent if there is no price. */
  marketValue: detail(PriceSchema),
});

export const DeFiPositionsSchema = v.object({
  positions: usableEntries(DeFiPositionSchema),
  /** Whether the service is still processing: ask again later. */
  isProcessing: v.optional(v.boolean(), false),
});
export type DeFiPositionsAnswer = v.InferOutput<typeof DeFiPositionsSchema>;
