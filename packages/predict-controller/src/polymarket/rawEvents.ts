/*
 * Describes with valibot which parts of a market-data answer are accepted, and in what form. Small
 * schemas for ids, texts, numbers and dates are combined into teams, markets and events, and the
 * list schema at the end takes a whole answer. A field without the `detail` wrapper or a fallback
 * is required, so a market without a usable question is no market, whereas an event whose
 * `markets` cannot be read still has an empty list. The inferred types describe the data after the
 * transforms.
 */
import { CountSchema, cleanLabel, detail, FigureSchema, tryParseJson, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';

const LONGEST_TITLE = 300;
const LONGEST_DESCRIPTION = 10_000;

/**
 * Gives text for both forms, so that 12 and '12' become the same id. Empty text is refused.
 */
export const RawIdSchema = v.pipe(
  v.union([v.pipe(v.string(), v.nonEmpty(), v.maxLength(100)), CountSchema]),
  v.transform(String),
);
/** Questions may be longer than the names of tokens. */
export const TitleSchema = v.pipe(
  v.string(),
  v.transform((text) => cleanLabel(text, LONGEST_TITLE)),
  v.nonEmpty(),
);
/**
 * Text that is too long is cut, not refused.
 */
const DescriptionSchema = v.pipe(
  v.string(),
  v.transform((text) => text.slice(0, LONGEST_DESCRIPTION)),
);
const PictureSchema = v.pipe(v.string(), v.startsWith('http'));
/**
 * Empty text is refused before the conversion, because `Number('')` would turn it into 0.
 */
const NumberSchema = v.pipe(v.union([v.number(), v.pipe(v.string(), v.nonEmpty(), v.transform(Number))]), FigureSchema);
/**
 * The date is only tested: the output is still the received text, not a Date.
 */
const DateSchema = v.pipe(
  v.string(),
  v.check((text) => !Number.isNaN(Date.parse(text))),
);
/** A few words, such as a score. May be empty. */
export const ShortTextSchema = v.pipe(
  v.string(),
  v.transform((text) => cleanLabel(text)),
);
/** The id of an outcome token, as decimal text. */
export const TokenIdSchema = v.pipe(v.string(), v.regex(/^\d{1,78}$/));
/** A list that is received as JSON text. */
const jsonList = <Entry>(schema: v.GenericSchema<unknown, Entry>) =>
  v.pipe(v.string(), v.transform(tryParseJson), v.array(schema));

export const RawTeamSchema = v.object({
  id: detail(RawIdSchema),
  name: TitleSchema,
  abbreviation: v.pipe(v.string(), v.nonEmpty(), v.maxLength(30)),
  league: detail(v.string()),
  logo: detail(PictureSchema),
  color: detail(v.pipe(v.string(), v.regex(/^#[\da-f]{3,8}$/i))),
  alias: detail(TitleSchema),
  record: detail(TitleSchema),
});

/**
 * The last three lists arrive as JSON text, such as '["Yes","No"]'. One bad entry fails its whole
 * list instead of being dropped, so the positions within a list that is kept do not shift. A tick
 * size has to lie strictly between 0 and 1.
 */
export const RawMarketSchema = v.object({
  conditionId: v.pipe(v.string(), v.nonEmpty(), v.maxLength(100)),
  question: TitleSchema,
  description: detail(DescriptionSchema),
  icon: detail(PictureSchema),
  image: detail(PictureSchema),
  groupItemTitle: detail(TitleSchema),
  groupItemThreshold: detail(NumberSchema),
  active: detail(v.boolean()),
  closed: detail(v.boolean()),
  acceptingOrders: detail(v.boolean()),
  volumeNum: detail(FigureSchema),
  liquidity: detail(NumberSchema),
  sportsMarketType: detail(v.string()),
  line: detail(FigureSchema),
  negRisk: detail(v.boolean()),
  orderPriceMinTickSize: detail(v.pipe(v.number(), v.gtValue(0), v.ltValue(1))),
  resolvedBy: detail(v.string()),
  umaResolutionStatus: detail(v.string()),
  outcomes: detail(jsonList(ShortTextSchema)),
  outcomePrices: detail(jsonList(v.string())),
  clobTokenIds: detail(jsonList(TokenIdSchema)),
});
export type RawMarket = v.InferOutput<typeof RawMarketSchema>;

/** An event of the market-data service. Malformed details are left out. */
export const RawEventSchema = v.object({
  id: RawIdSchema,
  slug: v.pipe(v.string(), v.maxLength(500)),
  title: TitleSchema,
  description: detail(DescriptionSchema),
  image: detail(PictureSchema),
  icon: detail(PictureSchema),
  active: detail(v.boolean()),
  closed: detail(v.boolean()),
  ended: detail(v.boolean()),
  startDate: detail(DateSchema),
  startTime: detail(DateSchema),
  endDate: detail(DateSchema),
  volume: detail(NumberSchema),
  liquidity: detail(NumberSchema),
  sortBy: detail(v.string()),
  // 0 means none.
  parentEventId: detail(v.pipe(RawIdSchema, v.notValue('0'))),
  tags: v.fallback(
    usableEntries(v.object({ id: detail(RawIdSchema), slug: v.string(), label: detail(TitleSchema) })),
    [],
  ),
  series: v.fallback(
    usableEntries(
      v.object({
        id: RawIdSchema,
        slug: detail(v.string()),
        title: detail(TitleSchema),
        recurrence: detail(v.string()),
      }),
    ),
    [],
  ),
  markets: v.fallback(usableEntries(RawMarketSchema), []),
  eventMetadata: detail(v.object({ priceToBeat: detail(FigureSchema) })),
  gameId: detail(RawIdSchema),
  score: detail(ShortTextSchema),
  period: detail(ShortTextSchema),
  elapsed: detail(ShortTextSchema),
  live: detail(v.boolean()),
  finishedTimestamp: detail(DateSchema),
  teams: v.fallback(usableEntries(RawTeamSchema), []),
});
export type RawEvent = v.InferOutput<typeof RawEventSchema>;

export const RawEventsSchema = usableEntries(RawEventSchema);
