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

/** In points, dollars or percent. Larger numbers make no sense, and would break the layout. */
const Figure = v.pipe(v.number(), v.minValue(-1e13), v.maxValue(1e13));
const Text = v.pipe(v.string(), v.maxLength(5_000));
const Id = v.pipe(
  v.string(),
  v.minLength(1),
  v.maxLength(200),
  // Ids are used as keys. One such as "constructor" would name something that every object inherits.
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
/** Every entry is drawn, and some need a request each: an endless list would block the screen. */
const MOST_ENTRIES = 200;
const usableEntries = <Entry>(schema: v.GenericSchema<unknown, Entry>) =>
  v.pipe(
    readEntries(schema),
    v.transform((entries) => entries.slice(0, MOST_ENTRIES)),
  );
/** Absent and null mean the same. */
const orNull = <Value>(schema: v.GenericSchema<unknown, Value>) => v.nullish(schema, null);
const pageOf = <Entry>(schema: v.GenericSchema<unknown, Entry>) =>
  v.object({ results: usableEntries(schema), has_more: v.boolean(), cursor: orNull(Id) });
/** A link to another site. Open it only if it uses https. */
const Link = Text;

export const SessionSchema = v.object({
  /** The subscription's access token. */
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

/** A reward that a tier of a season unlocks. */
const SeasonRewardSchema = v.object({
  id: Id,
  name: LabelSchema,
  /** A `SeasonRewardType`, or a newer one that this version does not know. */
  rewardType: Id,
  iconName: v.fallback(Text, ''),
  /** Describes the reward before it is unlocked. */
  shortDescription: v.fallback(Text, ''),
  longDescription: v.fallback(Text, ''),
  /** Tells how to use the reward after it is unlocked. */
  shortUnlockedDescription: v.fallback(Text, ''),
  longUnlockedDescription: v.fallback(Text, ''),
  /** The placeholder of the input field, for rewards that need input such as a handle. */
  inputPlaceholder: detail(Text),
});
const SeasonTierSchema = v.object({
  id: Id,
  name: LabelSchema,
  pointsNeeded: Figure,
  rewards: usableEntries(SeasonRewardSchema),
});
/** A type of points event, with the name that its entries show. */
const SeasonActivityTypeSchema = v.object({ type: Id, title: LabelSchema, iconName: v.fallback(Text, '') });
const WayToEarnSchema = v.object({
  type: Id,
  title: LabelSchema,
  iconName: v.fallback(Text, ''),
  /** For example "80 points for each $100". */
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
  /** When the event happened. */
  timestamp: Instant,
  updatedAt: Instant,
  value: Figure,
  /** The part of `value` that a boost has added, in basis points. */
  bonusBips: v.fallback(Bips, 0),
  /** A CAIP-10 id; null if the event belongs to the whole subscription. */
  account: orNull(Id),
  /** For example "1.2 ETH to USDC". */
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
export const SubscriptionAccountsSchema = readEntries(v.custom<string>(isCaipAccountId));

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
  /** The share that it adds to points, in basis points. */
  boostBips: Bips,
  /** Null: until the season ends. */
  endDate: orNull(Instant),
});
export const PointsBoostsSchema = v.object({ boosts: usableEntries(PointsBoostSchema) });
const UnlockedRewardSchema = v.object({
  id: Id,
  seasonRewardId: Id,
  claimStatus: v.picklist(['UNCLAIMED', 'CLAIMED']),
  /** After this time it can no longer be claimed. */
  expiresAt: orNull(Instant),
  /** `url` is a partner's link; `code` is shown after the claim. */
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
  /** The 30-day volume that the tier requires, in dollars. */
  minVolumeUsd: Figure,
  perpsFeeBips: Bips,
  swapFeeBips: Bips,
  /** The member's share of the fees paid by referred users. */
  revenueShareBips: Bips,
});
export const VipDashboardSchema = v.object({
  tiers: usableEntries(VipTierSchema),
  volumeUsd: Figure,
  feesSavedUsd: Figure,
  referralCode: Id,
  totalReferees: CountSchema,
  revenueShareUsd: Figure,
  /** The member's id for the support team. */
  supportId: Id,
  computedAt: Instant,
});
export const VipRefereeDashboardSchema = v.object({
  referredByCode: Id,
  perpsFeeBips: Bips,
  swapFeeBips: Bips,
  volumeUsd: Figure,
  feesSavedUsd: Figure,
  /** Null: permanent. */
  endDate: orNull(Instant),
  supportId: Id,
});
export const VipEquityMultiplierSchema = v.object({
  multiplier: Figure,
  /** The equity that the next tier requires, in dollars; null at the highest. */
  nextEquityUsd: orNull(Figure),
  nextMultiplier: orNull(Figure),
});
const VipTransactionSchema = v.object({
  id: Id,
  timestamp: Instant,
  /** "SWAP"; any other type is a perps trade. */
  type: Id,
  /** For example "ETH to USDC" or "BTC long". */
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
/** The texts of a sweepstakes, in the user's language, with the placeholders "{number}", "{count}" and "{amount}". */
const SweepstakesTextsSchema = v.object({
  weekTitle: Text,
  entriesLabel: Text,
  thresholdLabel: Text,
  bindingConflictTitle: Text,
  bindingConflictDescription: Text,
});
const CampaignDetailsSchema = v.object({
  /** The steps of the tour before the first opt-in. */
  tour: v.fallback(usableEntries(ParagraphSchema), []),
  /** Explains how the campaign works. */
  mechanics: v.fallback(usableEntries(ParagraphSchema), []),
  /** The tiers of a holding campaign, lowest first. */
  tiers: detail(usableEntries(CampaignTierSchema)),
  /** The assets that count in a holding campaign, as CAIP-19 ids. */
  eligibleAssets: detail(usableEntries(Id)),
  /** For a sweepstakes: its week in the series, starting with 1, and the time of the draw. */
  series: detail(v.object({ id: Id, week: CountSchema, drawDate: Instant })),
  localizedText: detail(SweepstakesTextsSchema),
});
export const CampaignSchema = v.object({
  id: Id,
  /** A `CampaignType`, or a newer one that this version does not know. */
  type: Id,
  name: detail(LabelSchema),
  description: v.fallback(Text, ''),
  startDate: Instant,
  endDate: Instant,
  /** For example "US" or "US-NY". */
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
  /** The event of its market; without it the entry cannot be opened. */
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
  /** The prizes of each range of ranks, from the unlocked pool. */
  breakdown: usableEntries(v.object({ fromRank: CountSchema, toRank: CountSchema, prizeUsd: Figure })),
  computedAt: orNull(Text),
});

export const SweepstakesStatsSchema = v.object({
  entryCount: CountSchema,
  currentBalanceUsd: Figure,
  yieldEarnedUsd: Figure,
  qualifyingDepositsUsd: Figure,
  qualifyingThresholdUsd: Figure,
  /** "not_yet_qualified", "qualified", or a newer status that this version does not know. */
  todayStatus: Id,
  daysRemaining: CountSchema,
});
export const SweepstakesPrizePoolSchema = v.object({
  ...pool,
  numberOfWinners: CountSchema,
  minPrizeUsd: Figure,
  maxPrizeUsd: Figure,
});
/** A winner, with the number of the drawn entry. */
const DrawnEntrySchema = v.object({ entry: CountSchema, referralCode: Id });
export const DrawProofSchema = v.nullish(
  v.object({
    explanation: Text,
    originalDraw: v.object({ seed: Text, totalEntries: CountSchema, winners: usableEntries(DrawnEntrySchema) }),
    finalWinners: usableEntries(v.object({ ...DrawnEntrySchema.entries, prizeUsd: Figure })),
    /** Winners who were disqualified, with their replacements. */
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
    /** Identifies the prize when the winner asks for it. */
    winningCode: orNull(Id),
    /** The address to write to for the prize; null for the programme's own. */
    prizeEmail: orNull(v.pipe(v.string(), v.maxLength(320))),
  }),
);

export const ClientVersionRequirementsSchema = v.object({ minimumMobileVersion: detail(Id) });

export const FirstPredictOnUsSchema = v.nullish(
  v.object({
    /** The stake that the programme pays, in dollars with at most two decimals. */
    amountUsd: v.pipe(v.number(), v.minValue(0.01), v.maxValue(1_000)),
    /** The markets to choose from, as ids of their events. */
    marketIds: usableEntries(Id),
    /** The offer's texts, by `FIRST_PREDICT_ON_US_CMS_KEYS`. */
    content: v.record(v.string(), Text),
  }),
);
export const PaidStakeSchema = v.object({
  /** The request that the stake was paid for. */
  attemptId: Id,
  amountUsd: v.pipe(v.number(), v.minValue(0.01), v.maxValue(1_000)),
  transactionHash: v.custom<`0x${string}`>((hash) => typeof hash === 'string' && /^0x[0-9a-f]{64}$/i.test(hash)),
});

export const MessageSchema = v.looseObject({
  message: v.optional(Text),
  serverTimestamp: v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(1e14))),
  code: v.optional(Id),
});
