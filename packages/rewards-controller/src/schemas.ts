import {
  AmountSchema,
  CountSchema,
  DecimalAmountSchema,
  detail,
  isCaipAccountId,
  LabelSchema,
  usableEntries as readEntries,
} from '@nembra/primitives';
import * as v from 'valibot';

/** In points, dollars or percent. More than all money there is would only cover what stands beside it. */
const Figure = v.pipe(v.number(), v.minValue(-1e13), v.maxValue(1e13));
const Text = v.pipe(v.string(), v.maxLength(5_000));
const Id = v.pipe(
  v.string(),
  v.minLength(1),
  v.maxLength(200),
  // What is kept under "constructor" would change what all objects share.
  v.check((id) => !(id in Object.prototype)),
);
const Bips = v.pipe(v.number(), v.minValue(-100_000), v.maxValue(100_000));
const Instant = v.pipe(
  v.string(),
  v.maxLength(40),
  v.check((text) => !Number.isNaN(Date.parse(text))),
);
const DateSchema = v.pipe(
  Instant,
  v.transform((text) => new Date(text)),
);
/** Every entry is drawn, and some are asked about one by one: a list without an end would take the screen with it. */
const MOST_ENTRIES = 200;
const usableEntries = <Entry>(schema: v.GenericSchema<unknown, Entry>) =>
  v.pipe(
    readEntries(schema),
    v.transform((entries) => entries.slice(0, MOST_ENTRIES)),
  );
/** Absent and null are the same to whoever reads it. */
const orNull = <Value>(schema: v.GenericSchema<unknown, Value>) => v.nullish(schema, null);
const pageOf = <Entry>(schema: v.GenericSchema<unknown, Entry>) =>
  v.object({ results: usableEntries(schema), has_more: v.boolean(), cursor: orNull(Id) });
/** What somebody else may open: whoever opens it takes https only. */
const Link = Text;

export const SessionSchema = v.object({
  /** The access token of the subscription. */
  accessToken: v.pipe(v.string(), v.minLength(1), v.maxLength(4_000)),
  subscription: v.object({
    id: Id,
    features: detail(v.object({ vip: detail(v.object({ enabled: v.boolean() })) })),
  }),
});

export const OptInStatusSchema = v.object({ ois: v.array(v.boolean()) });

const SeasonSummarySchema = v.object({ id: Id, startDate: DateSchema, endDate: DateSchema });
export const DiscoverSeasonsSchema = v.object({
  previous: orNull(SeasonSummarySchema),
  current: orNull(SeasonSummarySchema),
  next: orNull(SeasonSummarySchema),
});

/** One reward that a tier of a season unlocks. */
const SeasonRewardSchema = v.object({
  id: Id,
  name: LabelSchema,
  /** A `SeasonRewardType`, or one that this version does not know. */
  rewardType: Id,
  iconName: v.fallback(Text, ''),
  /** What it is, before it is unlocked. */
  shortDescription: v.fallback(Text, ''),
  longDescription: v.fallback(Text, ''),
  /** What to do with it, once it is unlocked. */
  shortUnlockedDescription: v.fallback(Text, ''),
  longUnlockedDescription: v.fallback(Text, ''),
  /** It is claimed by typing something, such as a handle: what the field asks for. */
  inputPlaceholder: detail(Text),
});
const SeasonTierSchema = v.object({
  id: Id,
  name: LabelSchema,
  pointsNeeded: Figure,
  rewards: usableEntries(SeasonRewardSchema),
});
/** A kind of points event, by which its entries are named. */
const SeasonActivityTypeSchema = v.object({ type: Id, title: LabelSchema, iconName: v.fallback(Text, '') });
const WayToEarnSchema = v.object({
  type: Id,
  title: LabelSchema,
  iconName: v.fallback(Text, ''),
  /** Such as "80 points for each $100". */
  pointsEarningRule: v.fallback(Text, ''),
  description: v.fallback(Text, ''),
});
export const SeasonMetadataSchema = v.object({
  id: Id,
  name: LabelSchema,
  startDate: DateSchema,
  endDate: DateSchema,
  tiers: usableEntries(SeasonTierSchema),
  activityTypes: v.fallback(usableEntries(SeasonActivityTypeSchema), []),
  waysToEarn: v.fallback(usableEntries(WayToEarnSchema), []),
});
export const SeasonStateSchema = v.object({ balance: Figure, currentTierId: Id, updatedAt: detail(DateSchema) });

const PointsEventSchema = v.object({
  id: Id,
  /** One of the season's `activityTypes`. */
  type: Id,
  /** When it happened. */
  timestamp: Instant,
  updatedAt: Instant,
  value: Figure,
  /** The share of `value` that a boost has added, in hundredths of a percent. */
  bonusBips: v.fallback(Bips, 0),
  /** As a CAIP-10 id; none for what belongs to the whole subscription. */
  account: orNull(Id),
  /** Such as "1.2 ETH to USDC". */
  description: v.fallback(Text, ''),
});
export const PointsEventsPageSchema = pageOf(PointsEventSchema);
export const LastUpdatedSchema = v.object({ lastUpdated: orNull(DateSchema) });

export const TivraTokensSchema = v.object({
  subscriptionId: Id,
  amount: v.pipe(
    v.union([v.string(), v.number()]),
    v.transform((amount) => `${amount}`),
    AmountSchema,
  ),
});
export const SubscriptionAccountsSchema = v.array(v.custom<string>(isCaipAccountId));

export const SuccessSchema = v.object({ success: v.boolean() });
export const PointsEstimateSchema = v.object({ pointsEstimate: Figure, bonusBips: Bips });
export const ReferralDetailsSchema = v.object({
  referralCode: Id,
  totalReferees: CountSchema,
  referredByCode: orNull(Id),
  isVipReferee: detail(v.boolean()),
  vipReferrer: orNull(v.object({ referralCode: Id })),
});
export const ReferralCodeCheckSchema = v.object({ valid: v.boolean(), isVipCode: detail(v.boolean()) });
export const BonusCodeCheckSchema = v.object({ valid: v.boolean() });

const PointsBoostSchema = v.object({
  id: Id,
  name: LabelSchema,
  iconName: v.fallback(Text, ''),
  /** What it adds to points, in hundredths of a percent. */
  boostBips: Bips,
  /** Null: as long as the season. */
  endDate: orNull(Instant),
});
export const PointsBoostsSchema = v.object({ boosts: usableEntries(PointsBoostSchema) });
const UnlockedRewardSchema = v.object({
  id: Id,
  seasonRewardId: Id,
  claimStatus: v.picklist(['UNCLAIMED', 'CLAIMED']),
  /** After which it can no longer be claimed. */
  expiresAt: orNull(Instant),
  /** `url` is a partner's link; `code` is shown once it is claimed. */
  claim: orNull(v.object({ data: orNull(v.object({ url: detail(Link), code: detail(Text) })) })),
});
export const UnlockedRewardsSchema = v.nullish(usableEntries(UnlockedRewardSchema));

export const VipFeesSchema = v.object({
  vipTier: Figure,
  fees: orNull(
    v.object({ hyperliquid: orNull(v.object({ builderFeeBips: orNull(v.union([v.string(), v.number()])) })) }),
  ),
});
const VipTierSchema = v.object({
  tier: CountSchema,
  status: v.picklist(['completed', 'current', 'locked']),
  /** The volume of thirty days from which it counts, in dollars. */
  minVolumeUsd: Figure,
  perpsFeeBips: Bips,
  swapFeeBips: Bips,
  /** What the member gets of the fees of those referred. */
  revenueShareBips: Bips,
});
export const VipDashboardSchema = v.object({
  tiers: usableEntries(VipTierSchema),
  volumeUsd: Figure,
  feesSavedUsd: Figure,
  referralCode: Id,
  totalReferees: CountSchema,
  revenueShareUsd: Figure,
  /** By which support knows the member. */
  supportId: Id,
  computedAt: Instant,
});
export const VipRefereeDashboardSchema = v.object({
  referredByCode: Id,
  perpsFeeBips: Bips,
  swapFeeBips: Bips,
  volumeUsd: Figure,
  feesSavedUsd: Figure,
  /** Null: for good. */
  endDate: orNull(Instant),
  supportId: Id,
});
export const VipEquityMultiplierSchema = v.object({
  multiplier: Figure,
  /** What has to be held for the next one, in dollars; null at the highest. */
  nextEquityUsd: orNull(Figure),
  nextMultiplier: orNull(Figure),
});
const VipTransactionSchema = v.object({
  id: Id,
  timestamp: Instant,
  /** "SWAP", or else a trade of perps. */
  type: Id,
  /** Such as "ETH to USDC", or "BTC long". */
  title: LabelSchema,
  volumeUsd: Figure,
  feeUsd: Figure,
  feeSavedUsd: Figure,
});
export const VipTransactionsPageSchema = pageOf(VipTransactionSchema);

const BenefitSchema = v.object({
  id: CountSchema,
  longTitle: LabelSchema,
  shortDescription: v.fallback(Text, ''),
  longDescription: v.fallback(Text, ''),
  partnerName: v.fallback(Text, ''),
  type: v.fallback(v.object({ name: detail(Id) }), {}),
  url: detail(Link),
  endDate: orNull(Instant),
});
export const BenefitsSchema = v.object({ benefits: usableEntries(BenefitSchema) });

const ParagraphSchema = v.object({ title: v.fallback(Text, ''), text: Text });
const CampaignTierSchema = v.object({ name: LabelSchema, minNetDeposit: detail(Figure) });
/** The texts of a sweepstakes, in the reader's language. "{number}", "{count}" and "{amount}" stand for figures. */
const SweepstakesTextsSchema = v.object({
  weekTitle: Text,
  entriesLabel: Text,
  thresholdLabel: Text,
  bindingConflictTitle: Text,
  bindingConflictDescription: Text,
});
const CampaignDetailsSchema = v.object({
  /** A step each of the tour before the first joining. */
  tour: v.fallback(usableEntries(ParagraphSchema), []),
  /** How the campaign works. */
  mechanics: v.fallback(usableEntries(ParagraphSchema), []),
  /** Of a holding campaign, the lowest first. */
  tiers: detail(usableEntries(CampaignTierSchema)),
  /** Of a holding campaign: the assets that count, by their CAIP-19 ids. */
  eligibleAssets: detail(usableEntries(Id)),
  /** Of a sweepstakes: which of a series of weeks it is, from 1, and when its winners are drawn. */
  series: detail(v.object({ id: Id, week: CountSchema, drawDate: Instant })),
  localizedText: detail(SweepstakesTextsSchema),
});
export const CampaignSchema = v.object({
  id: Id,
  /** A `CampaignType`, or one that this version does not know. */
  type: Id,
  name: detail(LabelSchema),
  description: v.fallback(Text, ''),
  startDate: Instant,
  endDate: Instant,
  /** Such as "US" or "US-NY". */
  excludedRegions: v.array(v.string()),
  details: v.fallback(CampaignDetailsSchema, { tour: [], mechanics: [] }),
});
export const CampaignsSchema = v.nullish(usableEntries(CampaignSchema));
export const CampaignParticipantStatusSchema = v.object({ optedIn: v.boolean(), participantCount: CountSchema });

const rank = { rank: CountSchema, referralCode: Id };
const OndoEntrySchema = v.object({
  ...rank,
  /** A fraction: 0.05 is 5 %. */
  rateOfReturn: Figure,
  qualified: v.boolean(),
});
const OndoTierLeaderboardSchema = v.object({
  entries: usableEntries(OndoEntrySchema),
  totalParticipants: CountSchema,
});
export const OndoLeaderboardSchema = v.object({
  campaignId: Id,
  computedAt: Text,
  tiers: v.record(v.string(), OndoTierLeaderboardSchema),
});
export const OndoLeaderboardPositionSchema = v.object({
  projectedTier: Id,
  rank: CountSchema,
  totalParticipants: CountSchema,
  rateOfReturn: Figure,
  netDeposit: Figure,
  qualifiedDays: CountSchema,
  qualified: v.boolean(),
  neighbors: usableEntries(OndoEntrySchema),
  computedAt: Text,
});
export const OndoDepositsSchema = v.object({ totalUsdDeposited: DecimalAmountSchema });
const OndoPositionSchema = v.object({
  /** A CAIP-19 id. */
  tokenAsset: Id,
  tokenSymbol: v.fallback(Text, ''),
  tokenName: v.fallback(Text, ''),
  units: DecimalAmountSchema,
  valueUsd: Figure,
  costUsd: Figure,
  pnlUsd: Figure,
});
export const OndoPortfolioSchema = v.object({
  positions: usableEntries(OndoPositionSchema),
  summary: v.object({ valueUsd: Figure, netDepositUsd: Figure, pnlUsd: Figure, rateOfReturn: Figure }),
  computedAt: Text,
});
const OndoActivitySchema = v.object({
  timestamp: Instant,
  type: v.picklist(['DEPOSIT', 'WITHDRAW', 'REBALANCE', 'EXTERNAL_OUTFLOW']),
  tokenSymbol: v.fallback(Text, ''),
  tokenName: v.fallback(Text, ''),
  usdValue: orNull(v.union([Figure, v.pipe(v.string(), v.maxLength(80))])),
});
export const OndoActivityPageSchema = pageOf(OndoActivitySchema);

const PerpsEntrySchema = v.object({ ...rank, pnl: Figure, qualified: v.boolean() });
export const PerpsLeaderboardSchema = v.object({
  campaignId: Id,
  computedAt: Text,
  entries: usableEntries(PerpsEntrySchema),
  totalParticipants: CountSchema,
  minVolumeForEligibility: Figure,
});
export const PerpsLeaderboardPositionSchema = v.object({
  rank: CountSchema,
  totalParticipants: CountSchema,
  pnl: Figure,
  volume: Figure,
  eligible: v.boolean(),
  minVolumeForEligibility: Figure,
  neighbors: usableEntries(PerpsEntrySchema),
  computedAt: Text,
});
export const PerpsVolumeSchema = v.object({ totalUsdVolume: DecimalAmountSchema });

const PitchEntrySchema = v.object({ ...rank, roi: Figure });
export const PitchLeaderboardSchema = v.object({
  campaignId: Id,
  computedAt: Text,
  entries: usableEntries(PitchEntrySchema),
  totalParticipants: CountSchema,
});
export const PitchLeaderboardPositionSchema = v.object({
  rank: CountSchema,
  totalParticipants: CountSchema,
  roi: Figure,
  pnl: Figure,
  volume: Figure,
  eligible: v.boolean(),
  neighbors: usableEntries(PitchEntrySchema),
  computedAt: Text,
  marketsTraded: CountSchema,
  minimumMarketsTraded: CountSchema,
});
const PitchPositionSchema = v.object({
  outcomeAssetId: Id,
  /** Of its market; one without it leads nowhere. */
  eventId: detail(Id),
  conditionName: LabelSchema,
  outcome: v.fallback(Text, ''),
  iconUrl: detail(Link),
  fillDate: Instant,
  costUsd: Figure,
  valueUsd: Figure,
  pnlUsd: Figure,
});
export const PitchPositionsSchema = v.object({
  openPositions: usableEntries(PitchPositionSchema),
  resolvedPositions: usableEntries(PitchPositionSchema),
  computedAt: orNull(Text),
});
const pool = {
  totalVolumeUsd: Figure,
  unlockedPoolUsd: Figure,
  thresholdsUsd: v.pipe(v.array(Figure), v.maxLength(20)),
  poolScheduleUsd: v.pipe(v.array(Figure), v.maxLength(20)),
};
export const PitchPrizePoolSchema = v.object({
  ...pool,
  /** What the ranks win of the unlocked pool. */
  breakdown: usableEntries(v.object({ fromRank: CountSchema, toRank: CountSchema, prizeUsd: Figure })),
  computedAt: orNull(Text),
});

export const SweepstakesStatsSchema = v.object({
  entryCount: CountSchema,
  currentBalanceUsd: Figure,
  yieldEarnedUsd: Figure,
  qualifyingDepositsUsd: Figure,
  qualifyingThresholdUsd: Figure,
  /** "not_yet_qualified", "qualified", or one that this version does not know. */
  todayStatus: Id,
  daysRemaining: CountSchema,
});
export const SweepstakesPrizePoolSchema = v.object({
  ...pool,
  numberOfWinners: CountSchema,
  minPrizeUsd: Figure,
  maxPrizeUsd: Figure,
});
/** A winner by the number of the entry that was drawn. */
const DrawnEntrySchema = v.object({ entry: CountSchema, referralCode: Id });
export const DrawProofSchema = v.nullish(
  v.object({
    explanation: Text,
    originalDraw: v.object({ seed: Text, totalEntries: CountSchema, winners: usableEntries(DrawnEntrySchema) }),
    finalWinners: usableEntries(v.object({ ...DrawnEntrySchema.entries, prizeUsd: Figure })),
    /** Winners who could not win, and who came in their place. */
    adjustmentTrail: usableEntries(v.object({ removed: Id, replacement: orNull(Id), reason: Text })),
    /** The digest of all entries, published before the draw. */
    addressProof: v.object({ root: Text, url: detail(Link) }),
  }),
);

export const CampaignOutcomeSchema = v.nullish(
  v.object({
    /** "pending" until the winners are known. */
    status: v.picklist(['pending', 'won', 'lost']),
    rank: orNull(CountSchema),
    prizeUsd: orNull(Figure),
    /** By which the winners' desk knows a prize. */
    winningCode: orNull(Id),
    /** Where to write for it; null for the programme's own address. */
    prizeEmail: orNull(v.pipe(v.string(), v.maxLength(320))),
  }),
);

export const ClientVersionRequirementsSchema = v.object({ minimumMobileVersion: detail(Id) });

export const FirstPredictOnUsSchema = v.nullish(
  v.object({
    /** The stake that is paid, in dollars with at most two decimals. */
    amountUsd: v.pipe(v.number(), v.minValue(0.01), v.maxValue(1_000)),
    /** The markets to choose from, by the ids of their events. */
    marketIds: usableEntries(Id),
    /** The offer's texts under `FIRST_PREDICT_ON_US_CMS_KEYS`. */
    content: v.record(v.string(), Text),
  }),
);
export const PaidStakeSchema = v.object({
  /** Of the request that it was paid for. */
  attemptId: Id,
  amountUsd: v.pipe(v.number(), v.minValue(0.01), v.maxValue(1_000)),
  transactionHash: v.custom<`0x${string}`>((hash) => typeof hash === 'string' && /^0x[0-9a-f]{64}$/i.test(hash)),
});

export const MessageSchema = v.looseObject({
  message: v.optional(Text),
  serverTimestamp: v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(1e14))),
  code: v.optional(Id),
});
