import type { PitchPrizePool } from '@nembra/rewards-controller';

/** Both in dollars. */
export type PrizePoolMilestone = { threshold: number; prize: number };

export type PrizePoolProgress = {
  /** The progress from the present milestone to the next, from 0 to 1. */
  progress: number;
  currentPrize: number;
  /** Null at the last milestone. */
  nextPrize: number | null;
  nextThreshold: number;
  isMaxTier: boolean;
};

/** The prizes that the holding campaign's deposits unlock. */
export const BREAKPOINTS: readonly PrizePoolMilestone[] = [
  { threshold: 0, prize: 25_000 },
  { threshold: 1_500_000, prize: 50_000 },
  { threshold: 3_500_000, prize: 75_000 },
  { threshold: 6_000_000, prize: 100_000 },
];

/** `milestones` must be sorted by threshold and not empty. */
export function computePrizePoolProgress<Milestone extends { prize: number }>(
  milestones: readonly Milestone[],
  volume: number,
  readThreshold: (milestone: Milestone) => number,
): PrizePoolProgress {
  const index = Math.max(
    0,
    milestones.findLastIndex((milestone) => readThreshold(milestone) <= volume),
  );
  const current = milestones[index]!;
  const next = milestones[index + 1];
  const from = readThreshold(current);
  if (!next) return { progress: 1, currentPrize: current.prize, nextPrize: null, nextThreshold: from, isMaxTier: true };
  const nextThreshold = readThreshold(next);
  return {
    progress: Math.min(1, (volume - from) / (nextThreshold - from)),
    currentPrize: current.prize,
    nextPrize: next.prize,
    nextThreshold,
    isMaxTier: false,
  };
}

type Pool = Pick<PitchPrizePool, 'unlockedPoolUsd' | 'thresholdsUsd' | 'poolScheduleUsd'>;

export function toPrizePoolMilestones(pool: Pool | null): PrizePoolMilestone[] {
  if (!pool) return [{ threshold: 0, prize: 0 }];
  const { thresholdsUsd, poolScheduleUsd, unlockedPoolUsd } = pool;
  const milestones = thresholdsUsd.map((threshold, index) => ({
    threshold,
    prize: poolScheduleUsd[index] ?? unlockedPoolUsd,
  }));
  const hasStart = thresholdsUsd.includes(0);
  return hasStart ? milestones : [{ threshold: 0, prize: poolScheduleUsd[0] ?? unlockedPoolUsd }, ...milestones];
}
