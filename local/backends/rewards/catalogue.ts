/*
 * Supplies the fixed content of the rewards programme: seasons with tiers and rewards, VIP levels,
 * multipliers, benefits and campaigns. Whatever has dates is built by a function that takes the
 * present time and places everything a number of days before or after it, so there is always
 * something past and something running at the time of the call. The rest is constant tables.
 * Several of them are searched from the end for the last threshold reached, so their rising order
 * is part of their meaning.
 */
import { judgedTokens } from '../../chain/judgedTokens';

const DAY_MS = 86_400_000;
/** A token that represents a stock. */
export const STOCK_ASSET = `eip155:1/erc20:${judgedTokens.stock.address}`;

/** Referral and bonus codes for local runs. */
export const rewardCodes = { friend: 'HARBOR7', vipFriend: 'GOLDFIN', bonus: 'TIDE2026' } as const;
export const BONUS_POINTS = 500;
export const WELCOME_POINTS = 100;
/**
 * The text about inviting friends in waysToEarn repeats this number, so the two have to change
 * together.
 */
export const REFERRAL_POINTS = 250;

/**
 * Fills the texts of a reward from its name. The extra fields are spread last, so they can add a
 * field, such as inputPlaceholder, or replace one of the standard texts.
 */
const reward = (id: string, rewardType: string, name: string, iconName: string, more: Record<string, string> = {}) => ({
  id,
  rewardType,
  name,
  iconName,
  shortDescription: name,
  longDescription: `${name}, for whoever reaches this tier.`,
  shortUnlockedDescription: 'Ready to claim',
  longUnlockedDescription: `You have unlocked this: ${name}.`,
  ...more,
});

/**
 * The type values are the strings that points events carry, so an event is matched to its title
 * and icon by them. Both seasons share this one array.
 */
const activityTypes = [
  { type: 'SWAP', title: 'Swap', iconName: 'SwapVertical' },
  { type: 'PERPS', title: 'Perps trade', iconName: 'Candlestick' },
  { type: 'PREDICT', title: 'Prediction', iconName: 'Speedometer' },
  { type: 'REFERRAL', title: 'Referral', iconName: 'People' },
  { type: 'SIGN_UP_BONUS', title: 'Welcome bonus', iconName: 'Gift' },
  { type: 'BONUS_CODE', title: 'Bonus code', iconName: 'Star' },
];
/**
 * These rules are only text. The sums for trades are done in Members.addTrade, where the factor
 * 0.8 gives the 80 points for each $100 of swaps and 0.1 the 10 points for perps; a change there
 * needs a change here.
 */
const waysToEarn = [
  {
    type: 'SWAP',
    title: 'Swap tokens',
    iconName: 'SwapVertical',
    pointsEarningRule: '80 points for each $100',
    description: 'Every swap and every bridge counts, on all networks.',
  },
  {
    type: 'PERPS',
    title: 'Trade perps',
    iconName: 'Candlestick',
    pointsEarningRule: '10 points for each $100',
    description: 'Opening and closing a position both count.',
  },
  {
    type: 'PREDICT',
    title: 'Make predictions',
    iconName: 'Speedometer',
    pointsEarningRule: '20 points for each $10',
    description: 'Every prediction counts, whatever its outcome.',
  },
  {
    type: 'REFERRAL',
    title: 'Invite friends',
    iconName: 'People',
    pointsEarningRule: '250 points for each friend',
    description: 'Your friend gets the same when they join with your code.',
  },
];

/**
 * Derived from the data, so a new field in the seasons below reaches the type without further
 * work.
 */
export type Season = ReturnType<typeof createSeasons>[number];

/**
 * The seasons adjoin: the first ran from 110 to 20 days ago, and the second starts at that same
 * moment and lasts until 40 days from now. They must stay in order of time, because Members takes
 * the first entry as the past season. In each season the tiers rise from 0, so every balance from
 * zero up has a tier. Each call makes new season objects, so moving the end of one affects only
 * the set it belongs to.
 */
export const createSeasons = (now: number) => [
  {
    id: 'season-1',
    name: 'Season 1',
    startDate: now - 110 * DAY_MS,
    endDate: now - 20 * DAY_MS,
    activityTypes,
    waysToEarn,
    tiers: [
      { id: 's1-shore', name: 'Shore', pointsNeeded: 0, rewards: [] },
      {
        id: 's1-sail',
        name: 'Sail',
        pointsNeeded: 2_000,
        rewards: [
          reward('s1-nansen', 'NANSEN', 'Nansen, three months', 'Chart'),
          reward('s1-otherside', 'OTHERSIDE', 'Otherside pass', 'Sparkle'),
        ],
      },
      {
        id: 's1-ocean',
        name: 'Ocean',
        pointsNeeded: 6_000,
        rewards: [
          reward('s1-metal', 'METAL_CARD', 'Metal card', 'Card'),
          reward('s1-tivra', 'TIVRA_TOKENS', 'Tivra tokens', 'Coin'),
        ],
      },
    ],
  },
  {
    id: 'season-2',
    name: 'Season 2',
    startDate: now - 20 * DAY_MS,
    endDate: now + 40 * DAY_MS,
    activityTypes,
    waysToEarn,
    tiers: [
      { id: 's2-shore', name: 'Shore', pointsNeeded: 0, rewards: [] },
      {
        id: 's2-anchor',
        name: 'Anchor',
        pointsNeeded: 1_000,
        rewards: [
          reward('s2-handle', 'GENERIC', 'A name on the founders’ wall', 'Edit', {
            inputPlaceholder: 'The name to write',
          }),
          reward('s2-boost', 'POINTS_BOOST', '20 % more points', 'Rocket'),
        ],
      },
      {
        id: 's2-sail',
        name: 'Sail',
        pointsNeeded: 5_000,
        rewards: [reward('s2-perps', 'PERPS_DISCOUNT', 'Half the fees on perps', 'Candlestick')],
      },
      {
        id: 's2-ocean',
        name: 'Ocean',
        pointsNeeded: 15_000,
        rewards: [reward('s2-tuzo', 'ALPHA_TUZO_INVITE', 'Invitation to Tuzo', 'Mail')],
      },
    ],
  },
];

/**
 * Sorted by volume from 0 upwards, since the last entry whose minimum is reached wins: $300,000
 * leads to tier 2. Rates are in hundredths of a percent, so 70 means 0.7 %.
 */
export const vipTiers = [
  { tier: 1, minVolumeUsd: 0, perpsFeeBips: 8, swapFeeBips: 70, revenueShareBips: 500 },
  { tier: 2, minVolumeUsd: 250_000, perpsFeeBips: 6, swapFeeBips: 55, revenueShareBips: 1_000 },
  { tier: 3, minVolumeUsd: 1_000_000, perpsFeeBips: 4, swapFeeBips: 40, revenueShareBips: 1_500 },
  { tier: 4, minVolumeUsd: 5_000_000, perpsFeeBips: 2, swapFeeBips: 25, revenueShareBips: 2_000 },
];
/** The factors on a member's points, by the dollars that they hold. */
export const multipliers = [
  { equityUsd: 0, multiplier: 1 },
  { equityUsd: 1_000, multiplier: 1.1 },
  { equityUsd: 10_000, multiplier: 1.25 },
  { equityUsd: 50_000, multiplier: 1.5 },
];

/**
 * Ids count from 1 in the order of the rows, and that order also decides what a limit on the list
 * cuts off. The end dates are staggered by a day: the first benefit ends 5 days after the given
 * time, the sixth 10 days after it.
 */
export const createBenefits = (now: number) =>
  [
    ['Three months of portfolio reports', 'Fathom', 'tools'],
    ['A tenth off every flight', 'Skylark', 'travel'],
    ['A waterproof phone case at half its price', 'Drybag', 'devices'],
    ['Free entry to the harbor meet-up', 'Harbor', 'events'],
    ['A month of private mail', 'Sealpost', 'tools'],
    ['Five percent back on gift cards', 'Cardlight', 'shopping'],
  ].map(([longTitle, partnerName, name], index) => ({
    id: index + 1,
    longTitle,
    partnerName,
    type: { name },
    shortDescription: `From ${partnerName}, for members`,
    longDescription: `${longTitle}. ${partnerName} gives it to members of the programme; its own terms apply.`,
    url: `https://${partnerName!.toLowerCase()}.example/vornel`,
    endDate: new Date(now + (index + 5) * DAY_MS).toISOString(),
  }));

/**
 * The paragraphs keep the order in which they are written. That holds for titles in words;
 * JavaScript would move a key that is a whole number, such as "1", to the front.
 */
const paragraphs = (texts: Record<string, string>) => Object.entries(texts).map(([title, text]) => ({ title, text }));

/**
 * Each key serves as the campaign's type and, in lower case with hyphens, as the start of its ids,
 * so renaming one changes the ids that commands and routes use. The order of the keys is the order
 * of the campaigns in the list. Amounts and numbers of winners inside the paragraphs are plain
 * text and do not follow the tiers or any computation.
 */
const KINDS = {
  ONDO_HOLDING: {
    name: 'Hold tokenised stocks',
    description: 'Hold stocks as tokens. The best return in each tier wins.',
    excludedRegions: ['US', 'JP'],
    details: {
      tiers: [
        { name: 'STARTER', minNetDeposit: 500 },
        { name: 'MID', minNetDeposit: 5_000 },
        { name: 'UPPER', minNetDeposit: 25_000 },
      ],
      eligibleAssets: [STOCK_ASSET],
      tour: paragraphs({
        'Buy stocks as tokens': 'What you hold in your linked accounts counts by itself.',
        'Stay for ten days': 'Whoever has held enough for ten days can win.',
        'Be among the best five': 'Each tier has five winners, by their return.',
      }),
      mechanics: paragraphs({
        'What counts': 'Tokenised stocks in all accounts of your subscription.',
        'How you rank': 'By the return on what you have put in, within your tier.',
        'Who can win': 'Whoever has held the least amount of the tier for ten days.',
      }),
    },
  },
  PERPS_TRADING: {
    name: 'Perps regatta',
    description: 'Trade perps. The twenty best results share the prize.',
    excludedRegions: ['JP', 'MX'],
    details: {
      tour: paragraphs({
        'Trade perps': 'Every position that you close counts.',
        'Reach $25,000': 'That much has to be traded to be able to win.',
      }),
      mechanics: paragraphs({
        'How you rank': 'By the profit of your closed positions.',
        'Who can win': 'Whoever has traded at least $25,000.',
      }),
    },
  },
  PREDICT_THE_PITCH: {
    name: 'Predict the pitch',
    description: 'Predict matches. The prize grows with what everybody stakes.',
    excludedRegions: ['JP', 'MX'],
    details: {
      tour: paragraphs({
        'Predict matches': 'Every market of the sports section counts.',
        'Five different markets': 'That many are needed to be able to win.',
      }),
      mechanics: paragraphs({
        'How you rank': 'By the return on what you have staked.',
        'The prize': 'It grows with the volume of all who take part.',
      }),
    },
  },
  MONEY_ACCOUNT_SWEEPSTAKES: {
    name: 'Weekly draw',
    description: 'Keep money in your money account, and be in the draw each week.',
    excludedRegions: ['JP', 'MX'],
    details: {
      mechanics: paragraphs({
        'How to take part': 'Each day with enough in your money account is an entry.',
        'The draw': 'The list of entries is sealed before the winners are drawn, so that anybody can check them.',
      }),
      localizedText: {
        weekTitle: 'Week {number}',
        entriesLabel: '{count} entries',
        thresholdLabel: 'Keep {amount} for an entry each day',
        bindingConflictTitle: 'Already in the draw',
        bindingConflictDescription: 'This money account takes part with another rewards subscription.',
      },
    },
  },
  SEASON_1: {
    name: 'Season 1',
    description: 'How the first season went, and what it brought.',
    excludedRegions: [],
    details: { mechanics: paragraphs({ 'The season': 'Points of the first season have become rewards.' }) },
  },
};
/**
 * A new entry in KINDS widens this type and brings three more campaigns, one for each phase.
 */
export type CampaignKind = keyof typeof KINDS;

/**
 * Start and end are in milliseconds; the route that lists campaigns turns them into ISO text. The
 * details stay loosely typed because each kind has a different shape.
 */
export type LocalCampaign = {
  id: string;
  type: CampaignKind;
  name: string;
  description: string;
  startDate: number;
  endDate: number;
  excludedRegions: string[];
  details: Record<string, unknown>;
};

/**
 * Start and end in days from now. Each phase lasts 30 days, with gaps between them.
 */
const PHASES = { ended: [-40, -10], running: [-9, 21], upcoming: [25, 55] } as const;
/**
 * The same phases for the weekly draw, where each lasts 7 days and begins exactly when the one
 * before it ends. The keys must match those of PHASES, since one phase name looks up either table.
 */
const WEEKS = { ended: [-8, -1], running: [-1, 6], upcoming: [6, 13] } as const;

/** Past, running and future campaigns of each kind. Their ids name both: "perps-trading-running". */
export const createCampaigns = (now: number): LocalCampaign[] =>
  (Object.keys(KINDS) as CampaignKind[]).flatMap((type) =>
    (Object.keys(PHASES) as (keyof typeof PHASES)[]).map((phase, index) => {
      const isWeekly = type === 'MONEY_ACCOUNT_SWEEPSTAKES';
      const [from, to] = (isWeekly ? WEEKS : PHASES)[phase];
      const endDate = now + to * DAY_MS;
      // Weeks are numbered by phase, so the ended draw is week 1, the running one week 2 and the
      // upcoming one week 3. A draw takes place one day after its week ends: for the running week
      // that is 7 days from now. Only the weekly kind puts this into its details.
      const series = { id: 'weekly-draw', week: index + 1, drawDate: new Date(endDate + DAY_MS).toISOString() };
      // The name and details are taken out because they are rebuilt below; what remains, the
      // description and the excluded regions, is passed on unchanged.
      const { name, details, ...kind } = KINDS[type];
      return {
        ...kind,
        id: `${type.toLowerCase().replaceAll('_', '-')}-${phase}`,
        type,
        name: isWeekly ? `${name} ${index + 1}` : name,
        startDate: now + from * DAY_MS,
        endDate,
        details: { ...details, ...(isWeekly && { series }) },
      };
    }),
  );
