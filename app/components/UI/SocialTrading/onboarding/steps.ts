/**
 * Lists the introduction's steps in the order shown and builds the paths that connect texts to the
 * player. Writer and reader both use these builders, so their paths agree. The titles also serve
 * as React keys and must differ.
 */
export const ONBOARDING_STEPS = [
  {
    title: 'social_leaderboard.onboarding.steps.best.title',
    text: 'social_leaderboard.onboarding.steps.best.text',
  },
  {
    title: 'social_leaderboard.onboarding.steps.follow.title',
    text: 'social_leaderboard.onboarding.steps.follow.text',
  },
  {
    title: 'social_leaderboard.onboarding.steps.decide.title',
    text: 'social_leaderboard.onboarding.steps.decide.text',
  },
] as const;

/** The player's binding path for a button text. */
export const riveStepTextBinding = (slot: number, field: 'primaryButton' | 'secondaryButton') =>
  `step-${slot}/${field}`;
/**
 * Ranks count from 1: the first trader's name is at "trader-1/name".
 */
export const riveTraderBinding = (rank: number, field: 'name' | 'profitAmount') => `trader-${rank}/${field}`;
