/*
 * Checks the answers of the notification services before the rest of the wallet uses them. Small
 * schemas for ids, dates, figures and links are combined into one schema per record type, and
 * `readEntries` applies the right one to each entry of a list. An invalid entry is dropped without
 * affecting its neighbours, but an answer that is not a list throws. API records pass one more
 * filter, which removes transfers of nothing.
 */
import {
  AddressSchema,
  AmountSchema,
  ChainNumberSchema,
  CountSchema,
  cleanLabel,
  detail,
  isDecimalAmount,
  isHex,
  LabelSchema,
} from '@nembra/primitives';
import * as v from 'valibot';
import {
  type RawFeatureAnnouncement,
  type RawNotification,
  type RawPlatformNotification,
  type RawWalletActivityNotification,
  TRIGGER_TYPES,
  type WalletActivityKind,
} from '../records/types';

const MOST_RECORDS = 500;
const LONGEST_TEXT = 400;
const LONGEST_STORY = 10_000;

const IdSchema = v.pipe(v.string(), v.nonEmpty(), v.maxLength(100));
/**
 * Processing converts this date with `toISOString`, which throws for an invalid one, so it has to
 * be parseable here.
 */
const DateSchema = v.pipe(
  v.string(),
  v.maxLength(40),
  v.check((text) => !Number.isNaN(Date.parse(text))),
);
/**
 * A custom schema checks the value and passes it on unchanged. Figures stay text, so no digits are
 * lost to floating point.
 */
const FigureTextSchema = v.custom<string>(isDecimalAmount);
/**
 * A hash of 32 bytes is 64 hex digits, which makes 66 characters with the leading `0x`.
 */
const HashSchema = v.custom<string>((value) => isHex(value) && value.length === 66);
/**
 * The order matters: the check for emptiness comes after the cleaning, so a text of which nothing
 * remains is rejected too.
 */
const textUpTo = (longest: number) =>
  v.pipe(
    v.string(),
    v.transform((text) => cleanLabel(text, longest)),
    v.nonEmpty(),
  );
/** Keeps the paragraphs. */
const StorySchema = v.pipe(
  v.string(),
  v.transform((text) => text.slice(0, LONGEST_STORY)),
);
/** Links and pictures from outside may only have web addresses. */
const WebUrlSchema = v.pipe(v.string(), v.maxLength(2000), v.regex(/^https?:\/\/[^\s/?#]/i));
const LinkSchema = v.pipe(v.string(), v.nonEmpty(), v.maxLength(2000));

/**
 * `v.object` keeps only the fields listed here, so a new field has to be added both to the type
 * and to this schema. The decimals stay text but must fit in one byte: '18' and '255' pass, '256'
 * and '1e2' do not.
 */
const TokenSchema = v.object({
  name: LabelSchema,
  symbol: LabelSchema,
  address: AddressSchema,
  amount: AmountSchema,
  decimals: v.pipe(
    v.string(),
    v.regex(/^\d{1,3}$/),
    v.check((text) => Number(text) <= 255),
  ),
  usd: detail(FigureTextSchema),
  image: detail(WebUrlSchema),
});
const NftSchema = v.object({
  name: LabelSchema,
  image: detail(WebUrlSchema),
  token_id: AmountSchema,
  collection: v.object({
    name: LabelSchema,
    image: detail(WebUrlSchema),
    symbol: detail(LabelSchema),
    address: AddressSchema,
  }),
});
/**
 * These groups are plain entries, not schemas, so that they can be spread into the `data` object
 * next to `kind` and `network_fee`.
 */
const parties = { from: AddressSchema, to: AddressSchema };
const coinTransfer = { ...parties, amount: v.object({ usd: detail(FigureTextSchema), eth: FigureTextSchema }) };
const tokenTransfer = { ...parties, token: TokenSchema };
const nftTransfer = { ...parties, nft: NftSchema };
const stake = { stake_in: TokenSchema, stake_out: TokenSchema };

/**
 * The `Record` type demands an entry for each activity kind, so a kind added to
 * `WalletActivityData` does not compile until its fields are described here.
 */
const DATA: Record<WalletActivityKind, v.ObjectEntries> = {
  eth_sent: coinTransfer,
  eth_received: coinTransfer,
  erc20_sent: tokenTransfer,
  erc20_received: tokenTransfer,
  erc721_sent: nftTransfer,
  erc721_received: nftTransfer,
  erc1155_sent: nftTransfer,
  erc1155_received: nftTransfer,
  nembra_swap_completed: { rate: FigureTextSchema, token_in: TokenSchema, token_out: TokenSchema },
  rocketpool_stake_completed: stake,
  rocketpool_unstake_completed: stake,
  lido_stake_completed: stake,
  lido_withdrawal_requested: stake,
  lido_withdrawal_completed: stake,
  lido_stake_ready_to_be_withdrawn: { request_id: AmountSchema, staked_eth: TokenSchema },
};

/**
 * The subtype may be empty, unlike the id and the type.
 */
const apiFields = {
  id: IdSchema,
  notification_type: IdSchema,
  notification_subtype: v.pipe(v.string(), v.maxLength(100)),
  unread: v.boolean(),
  created_at: DateSchema,
};

/**
 * The kind is checked twice, in `type` and in `payload.data.kind`. A record of type 'eth_sent'
 * whose data says 'eth_received' is therefore invalid.
 */
const toActivitySchema = ([kind, data]: [string, v.ObjectEntries]) =>
  v.object({
    type: v.literal(kind),
    ...apiFields,
    payload: v.object({
      chain_id: ChainNumberSchema,
      block_number: CountSchema,
      block_timestamp: v.pipe(v.string(), v.maxLength(40)),
      tx_hash: HashSchema,
      address: AddressSchema,
      network: v.object({
        name: LabelSchema,
        native_symbol: LabelSchema,
        block_explorer: detail(v.object({ url: WebUrlSchema, name: LabelSchema })),
      }),
      data: v.object({
        kind: v.literal(kind),
        network_fee: detail(v.object({ gas_price: AmountSchema, native_token_price_in_usd: FigureTextSchema })),
        ...data,
      }),
    }),
  });

/**
 * `satisfies` compares the schema with the record type but keeps its precise type, which the cast
 * below refers to.
 */
const PlatformSchema = v.object({
  type: v.literal(TRIGGER_TYPES.PLATFORM),
  ...apiFields,
  template: v.object({
    title: textUpTo(LONGEST_TEXT),
    body: textUpTo(LONGEST_TEXT),
    image_url: detail(WebUrlSchema),
    cta: detail(v.object({ content: LabelSchema, link: LinkSchema })),
  }),
}) satisfies v.GenericSchema<unknown, RawPlatformNotification>;

/**
 * The value of `type` selects the one schema to apply, and an unknown value fails. The casts are
 * needed because a mapped array has lost the exact tuple type that `v.variant` wants; the last one
 * restores the union of records.
 */
const AnyRecordSchema = v.variant('type', [
  ...Object.entries(DATA).map(toActivitySchema),
  PlatformSchema,
] as unknown as [typeof PlatformSchema]) as unknown as v.GenericSchema<
  unknown,
  RawWalletActivityNotification | RawPlatformNotification
>;

const ActionSchema = v.object({ text: LabelSchema, url: LinkSchema });
/**
 * An entry without a `type` gets the announcement type filled in, because processing chooses its
 * path by that field. The image URL must start with two slashes, without a scheme.
 */
const AnnouncementSchema: v.GenericSchema<unknown, RawFeatureAnnouncement> = v.object({
  type: v.optional(v.literal(TRIGGER_TYPES.FEATURES_ANNOUNCEMENT), TRIGGER_TYPES.FEATURES_ANNOUNCEMENT),
  id: IdSchema,
  createdAt: DateSchema,
  data: v.object({
    title: textUpTo(LONGEST_TEXT),
    shortDescription: textUpTo(LONGEST_TEXT),
    longDescription: StorySchema,
    image: detail(v.object({ url: v.pipe(v.string(), v.maxLength(2000), v.regex(/^\/\/[^\s/?#]/)) })),
    mobileLink: detail(ActionSchema),
    externalLink: detail(ActionSchema),
  }),
});

const SwitchSchema = v.object({ address: AddressSchema, enabled: v.boolean() });

/** Parses the valid entries of a list. Invalid ones and unknown types are skipped. */
function readEntries<Entry>(schema: v.GenericSchema<unknown, Entry>, answer: unknown): Entry[] {
  // Throws if the answer is not an array, which includes the undefined of a 204. The list is cut
  // before the entries are checked, so invalid ones count towards the 500 as well.
  const entries = v.parse(v.array(v.unknown()), answer).slice(0, MOST_RECORDS);
  return entries.flatMap((entry) => {
    const { success, output } = v.safeParse(schema, entry);
    return success ? [output] : [];
  });
}

/**
 * The filter has to follow the parsing, since it reads nested amounts that only a valid record is
 * sure to have.
 */
export const readApiNotifications = (answer: unknown): RawNotification[] =>
  readEntries(AnyRecordSchema, answer).filter((record) => !isEmptyTransfer(record));
export const readAnnouncements = (answer: unknown): RawFeatureAnnouncement[] => readEntries(AnnouncementSchema, answer);
export const readSwitches = (answer: unknown) => readEntries(SwitchSchema, answer);

/**
 * Anyone can send zero tokens, and can let a token contract report such a transfer by the user. Attackers do this
 * with addresses that look like a known one, so that users copy them.
 */
function isEmptyTransfer(record: RawWalletActivityNotification | RawPlatformNotification): boolean {
  // An amount is nothing if it has no digit from 1 to 9: '0' and '0.00' match, '0.05' does not.
  // Testing the text avoids rounding a tiny amount to zero.
  const isNothing = (amount: string) => !/[1-9]/.test(amount);
  switch (record.type) {
    case TRIGGER_TYPES.ETH_SENT:
    case TRIGGER_TYPES.ETH_RECEIVED:
      return isNothing(record.payload.data.amount.eth);
    case TRIGGER_TYPES.ERC20_SENT:
    case TRIGGER_TYPES.ERC20_RECEIVED:
      return isNothing(record.payload.data.token.amount);
    // NFT transfers, swaps, stakes and platform messages are kept whatever their amounts.
    default:
      return false;
  }
}
