/*
 * Describes the answers of the second venue as valibot schemas and derives the exported types from
 * them. The schemas nest from outcome to market to event to feed page, and a game with its two
 * teams hangs below an event's sports part. The controller parses each answer with one of the
 * three exported schemas.
 */
import { detail, LabelSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';

const IdSchema = v.pipe(v.string(), v.nonEmpty(), v.maxLength(200));
const PictureSchema = v.pipe(v.string(), v.startsWith('http'));
/** Dollars as decimal text, received as text or as a number. */
const DollarsSchema = v.pipe(
  v.union([v.string(), v.number()]),
  v.transform(String),
  v.regex(/^\d{1,15}(\.\d{1,18})?$/),
);
/** A share costs between zero and one dollar. */
const SharePriceSchema = v.pipe(
  DollarsSchema,
  v.check((price) => Number(price) > 0 && Number(price) < 1),
);

/**
 * A price of 0.45 comes out as the text `0.45`. The bounds are exclusive, so 0 and 1 are not valid
 * prices.
 */
const NextVenueOutcomeSchema = v.object({ id: IdSchema, label: LabelSchema, askPrice: detail(SharePriceSchema) });

const NextVenueMarketSchema = v.object({
  id: IdSchema,
  label: LabelSchema,
  status: v.picklist(['open', 'closed']),
  outcomes: usableEntries(NextVenueOutcomeSchema),
});

const NextVenueTeamSchema = v.object({
  id: IdSchema,
  name: LabelSchema,
  abbreviation: LabelSchema,
  logoUrl: detail(PictureSchema),
  primaryColor: detail(v.pipe(v.string(), v.regex(/^#[\da-f]{3,8}$/i))),
});

/**
 * Whole numbers from 0 to 10000, both ends included.
 */
const PointsSchema = v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(10_000));

/**
 * `startsAt` stays the text that was received; the check only makes sure that Date.parse can read
 * it. Both teams are required, while period, clock and score are details.
 */
const NextVenueGameSchema = v.object({
  status: v.picklist(['scheduled', 'in_progress', 'final']),
  startsAt: v.pipe(
    v.string(),
    v.check((time) => !Number.isNaN(Date.parse(time))),
  ),
  period: detail(LabelSchema),
  clock: detail(LabelSchema),
  score: detail(v.object({ away: PointsSchema, home: PointsSchema })),
  awayTeam: NextVenueTeamSchema,
  homeTeam: NextVenueTeamSchema,
});

export const NextVenueEventSchema = v.object({
  id: IdSchema,
  venueId: IdSchema,
  title: LabelSchema,
  subtitle: detail(LabelSchema),
  imageUrl: detail(PictureSchema),
  volume: detail(DollarsSchema),
  markets: usableEntries(NextVenueMarketSchema),
  sports: detail(
    v.object({
      competition: detail(v.object({ id: IdSchema, label: LabelSchema })),
      game: detail(NextVenueGameSchema),
    }),
  ),
});

/**
 * `nextCursor` is what a caller passes to getFeed as `cursor` to get the following page.
 */
export const NextVenueFeedPageSchema = v.object({
  events: usableEntries(NextVenueEventSchema),
  nextCursor: detail(v.string()),
});
/**
 * A venue is open or paused, whereas a market is open or closed.
 */
export const NextVenueStatusSchema = v.object({ venueId: IdSchema, status: v.picklist(['open', 'paused']) });

/**
 * Inferred from the schemas, so a changed field changes its type here without a second edit.
 */
export type NextVenueEvent = v.InferOutput<typeof NextVenueEventSchema>;
export type NextVenueMarket = v.InferOutput<typeof NextVenueMarketSchema>;
export type NextVenueOutcome = v.InferOutput<typeof NextVenueOutcomeSchema>;
export type NextVenueGame = v.InferOutput<typeof NextVenueGameSchema>;
export type NextVenueTeam = v.InferOutput<typeof NextVenueTeamSchema>;
export type NextVenueFeedPage = v.InferOutput<typeof NextVenueFeedPageSchema>;
export type NextVenueStatus = v.InferOutput<typeof NextVenueStatusSchema>;
