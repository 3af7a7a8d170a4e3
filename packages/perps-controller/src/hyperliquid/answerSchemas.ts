/*
 * Describes with valibot what the exchange may answer, so that checkAnswers and checkFeeds can
 * refuse the rest. They look a schema up by request type or channel, and use actionSchema for
 * signed actions; a name without an entry passes unchecked. Callers get the parsed output rather
 * than the raw answer, because some schemas change values: order ids become numbers and unusable
 * markets are replaced. Objects are loose, so fields that are not listed here stay in the output.
 * How much one bad value costs is decided per schema: the whole answer, one entry or one price.
 */
import {
  AddressSchema,
  CountSchema,
  DecimalsSchema,
  detail,
  isRecord,
  isTimeMs,
  TimeMsSchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';

// The client library validates its requests but not the answers.

const FIGURE = /^-?\d{1,40}(\.\d{1,40})?$/;
const COIN = /^[\w:.@/#+-]{1,64}$/;

/**
 * Amounts must arrive as plain decimal text: "-0.5" passes, while "1e-7", ".5", an empty string
 * and the number 5 fail. The schemas, the filter in Mids and the rows of History share this one
 * test, so a change here affects them all.
 */
const isFigure = (value: unknown): value is string => typeof value === 'string' && FIGURE.test(value);
const FigureText = v.custom<string>(isFigure);
const Coin = v.custom<string>((value) => typeof value === 'string' && COIN.test(value));
/**
 * Text that is limited in length but not in content, so a value the app has never seen does not
 * fail the answer. The empty string passes too.
 */
const Word = v.pipe(v.string(), v.maxLength(100));
const Side = v.picklist(['B', 'A']);
/**
 * An id sent as text is turned into a number, "123" into 123. Text with a sign, a point or more
 * than 20 digits fails.
 */
const OrderId = v.union([CountSchema, v.pipe(v.string(), v.regex(/^\d{1,20}$/), v.transform(Number))]);

/** Markets are identified by their index, so an unusable entry is replaced, never removed. */
const UNUSABLE_MARKET = { name: '', szDecimals: 0, maxLeverage: 1, marginTableId: 0, isDelisted: true as const };
/**
 * If the second of three markets is unreadable, the output still has three, and the third keeps
 * index 2. Only a universe that is not an array, or an invalid collateralToken, fails the whole
 * answer. A missing collateralToken becomes 0.
 */
const Meta = v.looseObject({
  universe: v.array(
    v.fallback(
      v.looseObject({
        name: Coin,
        szDecimals: DecimalsSchema,
        maxLeverage: v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(1_000)),
        marginTableId: CountSchema,
        onlyIsolated: v.optional(v.boolean()),
        marginMode: v.optional(v.string()),
        isDelisted: v.optional(v.boolean()),
      }),
      UNUSABLE_MARKET,
    ),
  ),
  collateralToken: v.optional(CountSchema, 0),
});

/**
 * Has the same fields as a readable context, so code that reads one needs no special case. Only
 * midPx may be null there, hence null here and zeros elsewhere.
 */
const NoContext = {
  prevDayPx: '0.0',
  dayNtlVlm: '0.0',
  markPx: '0.0',
  midPx: null,
  funding: '0.0',
  openInterest: '0.0',
  oraclePx: '0.0',
};
/**
 * One unreadable field replaces the whole context: with markPx "1e-7", a good oraclePx is lost as
 * well. In exchange, the list of contexts keeps its length and order, and one bad context does not
 * fail metaAndAssetCtxs.
 */
const Context = v.fallback(
  v.looseObject({
    prevDayPx: FigureText,
    dayNtlVlm: FigureText,
    markPx: FigureText,
    midPx: v.nullable(FigureText),
    funding: FigureText,
    openInterest: FigureText,
    oraclePx: FigureText,
  }),
  NoContext,
);

/** Anybody can list a coin. One without a readable price must not take the prices of all others with it. */
const Mids = v.pipe(
  v.custom<Record<string, unknown>>(isRecord),
  v.transform((mids) => Object.fromEntries(Object.entries(mids).filter(([, price]) => isFigure(price)))),
);

const Level = v.looseObject({ px: FigureText, sz: FigureText });
/**
 * Exactly two lists of levels are accepted, and either may be empty. A single unreadable level
 * fails the whole book, so a book with a gap is never passed on.
 */
const Book = v.looseObject({ coin: Coin, time: TimeMsSchema, levels: v.strictTuple([v.array(Level), v.array(Level)]) });

/**
 * The candle feed spreads these entries and adds s and i, so a field required here becomes
 * required there too.
 */
const Candle = v.looseObject({
  t: TimeMsSchema,
  o: FigureText,
  c: FigureText,
  h: FigureText,
  l: FigureText,
  v: FigureText,
});

/**
 * Has no fallback, unlike Context: an unreadable balance fails the account's state instead of
 * being shown as zero.
 */
const MarginSummary = v.looseObject({ accountValue: FigureText, totalNtlPos: FigureText, totalMarginUsed: FigureText });
/** An unreadable position fails the whole answer: if it were left out, the user could not close it. */
const State = v.looseObject({
  marginSummary: MarginSummary,
  crossMarginSummary: MarginSummary,
  withdrawable: FigureText,
  assetPositions: v.array(
    v.looseObject({
      position: v.looseObject({
        coin: Coin,
        szi: FigureText,
        leverage: v.looseObject({
          type: v.picklist(['isolated', 'cross']),
          value: CountSchema,
          rawUsd: v.optional(FigureText),
        }),
        entryPx: FigureText,
        positionValue: FigureText,
        unrealizedPnl: FigureText,
        returnOnEquity: FigureText,
        liquidationPx: v.nullable(FigureText),
        marginUsed: FigureText,
        maxLeverage: CountSchema,
        cumFunding: v.looseObject({ allTime: FigureText, sinceOpen: FigureText, sinceChange: FigureText }),
      }),
    }),
  ),
});
/** Anyone can send the user a token with any name. A strange one must not hide the USDC balance. */
const SpotState = v.looseObject({
  balances: v.array(
    v.looseObject({ coin: v.string(), token: v.optional(CountSchema), total: FigureText, hold: FigureText }),
  ),
});

/**
 * A plain object rather than a schema, because an order and its children are both built from it.
 * An order lacking any field that is not wrapped in detail does not match.
 */
const orderFields = {
  coin: Coin,
  side: Side,
  limitPx: FigureText,
  sz: FigureText,
  oid: OrderId,
  timestamp: TimeMsSchema,
  origSz: FigureText,
  triggerPx: detail(FigureText),
  isTrigger: detail(v.boolean()),
  isPositionTpsl: detail(v.boolean()),
  reduceOnly: detail(v.boolean()),
  orderType: detail(Word),
  cloid: detail(v.nullable(Word)),
};
/**
 * Children are checked one level deep: their own schema has no children field, so if a child
 * carries one, it passes through unchecked.
 */
const Order = v.looseObject({ ...orderFields, children: detail(usableEntries(v.looseObject(orderFields))) });
const OrderProgress = v.looseObject({ order: Order, status: Word, statusTimestamp: TimeMsSchema });

/**
 * The sizes, prices and fee must be decimal text, but tid may be any number, without a check for
 * whole numbers or a range.
 */
const Fill = v.looseObject({
  coin: Coin,
  px: FigureText,
  sz: FigureText,
  side: Side,
  time: TimeMsSchema,
  startPosition: FigureText,
  dir: Word,
  closedPnl: FigureText,
  oid: OrderId,
  fee: FigureText,
  feeToken: Word,
  tid: v.number(),
});
/**
 * Shared by both fill requests and the userFills feed, so that a fill is judged alike whichever
 * way it arrives.
 */
const Fills = usableEntries(Fill);

/**
 * Looks at the first two elements of a row only; further ones are let through. A row whose second
 * element is the number 12.5 instead of "12.5" fails, and with it the whole portfolio answer.
 */
const History = v.array(
  v.custom<[number, string]>((row) => Array.isArray(row) && isTimeMs(row[0]) && isFigure(row[1])),
);

/** By request type, for HTTP and the socket. */
export const infoSchemas: Readonly<Record<string, v.GenericSchema>> = {
  perpDexs: v.array(v.nullable(v.looseObject({ name: Coin, deployerFeeScale: v.optional(FigureText) }))),
  meta: Meta,
  metaAndAssetCtxs: v.strictTuple([Meta, v.array(Context)]),
  spotMeta: v.looseObject({
    tokens: usableEntries(v.looseObject({ name: Word, index: CountSchema, tokenId: Word })),
    universe: v.array(v.unknown()),
  }),
  allMids: Mids,
  l2Book: v.nullable(Book),
  candleSnapshot: v.nullish(usableEntries(Candle)),
  activeAssetData: v.looseObject({
    leverage: v.looseObject({ type: v.picklist(['isolated', 'cross']), value: CountSchema }),
    availableToTrade: v.fallback(v.strictTuple([FigureText, FigureText]), ['0', '0']),
  }),
  clearinghouseState: State,
  spotClearinghouseState: SpotState,
  frontendOpenOrders: usableEntries(Order),
  historicalOrders: usableEntries(OrderProgress),
  orderStatus: v.variant('status', [
    v.looseObject({ status: v.literal('order'), order: OrderProgress }),
    v.looseObject({ status: v.literal('unknownOid') }),
  ]),
  userFills: Fills,
  userFillsByTime: Fills,
  userFunding: usableEntries(
    v.looseObject({
      time: TimeMsSchema,
      delta: v.looseObject({ coin: Coin, usdc: FigureText, szi: FigureText, fundingRate: FigureText }),
    }),
  ),
  twapHistory: usableEntries(
    v.looseObject({
      state: v.looseObject({ coin: Coin }),
      status: v.looseObject({ status: Word }),
      twapId: v.optional(CountSchema),
    }),
  ),
  userNonFundingLedgerUpdates: usableEntries(
    v.looseObject({
      time: TimeMsSchema,
      hash: Word,
      delta: v.looseObject({ type: Word, usdc: v.optional(FigureText) }),
    }),
  ),
  userFees: v.looseObject({ userCrossRate: FigureText, userAddRate: FigureText }),
  userAbstraction: Word,
  userToMultiSigSigners: v.nullable(v.looseObject({ authorizedUsers: v.array(AddressSchema) })),
  maxBuilderFee: CountSchema,
  referral: v.looseObject({
    referredBy: v.nullable(v.looseObject({ code: Word })),
    referrerState: v.looseObject({ stage: Word }),
  }),
  portfolio: v.array(
    v.strictTuple([Word, v.looseObject({ accountValueHistory: History, pnlHistory: History, vlm: FigureText })]),
  ),
};

/**
 * Null stands for a side without a level. It keeps its place in the pair, so the other side is
 * still found at its usual index.
 */
const BookTop = v.nullable(Level);

/** Messages of the live feeds, by channel. */
export const feedSchemas: Readonly<Record<string, v.GenericSchema>> = {
  webData3: v.looseObject({
    userState: v.looseObject({ user: AddressSchema }),
    perpDexStates: v.array(v.looseObject({ perpsAtOpenInterestCap: v.optional(v.array(Coin)) })),
  }),
  clearinghouseState: v.looseObject({ user: AddressSchema, dex: v.string(), clearinghouseState: State }),
  openOrders: v.looseObject({ user: AddressSchema, dex: v.string(), orders: usableEntries(Order) }),
  userFills: v.looseObject({ user: AddressSchema, fills: Fills, isSnapshot: v.optional(v.boolean()) }),
  spotState: v.looseObject({ user: AddressSchema, spotState: SpotState }),
  assetCtxs: v.looseObject({ dex: v.string(), ctxs: v.array(Context) }),
  allMids: v.looseObject({ mids: Mids }),
  activeAssetCtx: v.looseObject({ coin: Coin, ctx: Context }),
  bbo: v.looseObject({ coin: Coin, time: TimeMsSchema, bbo: v.strictTuple([BookTop, BookTop]) }),
  l2Book: Book,
  candle: v.looseObject({ ...Candle.entries, s: Coin, i: Word }),
};

/**
 * The first form that fits is taken. The objects are told apart by their key: {resting: {oid:
 * "77"}} skips the first two forms, and its oid becomes 77. A status that fits no form makes
 * actionSchema fail as a whole, even if the other statuses are readable.
 */
const ActionStatus = v.union([
  Word,
  v.looseObject({ error: v.string() }),
  v.looseObject({ resting: v.looseObject({ oid: OrderId }) }),
  v.looseObject({ filled: v.looseObject({ oid: OrderId, totalSz: FigureText, avgPx: FigureText }) }),
  v.looseObject({ running: v.looseObject({ twapId: CountSchema }) }),
]);

/** The answer to any signed action. If none of these fits, the action's outcome is unknown. */
export const actionSchema = v.variant('status', [
  v.looseObject({ status: v.literal('err'), response: v.string() }),
  v.looseObject({
    status: v.literal('ok'),
    response: v.looseObject({
      type: Word,
      data: v.optional(
        v.looseObject({ statuses: v.optional(v.array(ActionStatus)), status: v.optional(ActionStatus) }),
      ),
    }),
  }),
]);
