/*
 * Places a community's volume between the threshold of its level and that of the next, as a
 * fraction from 0 to 1. Levels are compared by the number in their name, and the raw volume is
 * converted to whole units first.
 */
import { DEFAULT_VORN_TEAM_RULES, type VornTeamTier } from '@nembra/vorn-protocol';
import { BigNumber } from 'bignumber.js';

export type VornCommunityData = {
  communityUsdtRaw?: string;
  usdtDecimals: number;
  teamLevel?: string;
  teamTiers: readonly VornTeamTier[];
};
export type VornCommunityProgress = { level?: string; nextLevel?: string; nextThreshold?: string; progress: number };

/** A community's progress from its level to the next one. */
export function getCommunityProgress(data: VornCommunityData | undefined): VornCommunityProgress {
  if (!data?.communityUsdtRaw) return { progress: 0 };
  const { communityUsdtRaw, usdtDecimals, teamLevel, teamTiers } = data;
  // `filter` returns a new array, so `sort` does not reorder the configuration's own list.
  const tiers = (teamTiers.length > 0 ? teamTiers : DEFAULT_VORN_TEAM_RULES.teamTiers)
    .filter(({ threshold }) => threshold)
    .sort((left, right) => indexOf(left.level) - indexOf(right.level));
  const current = tiers.find(({ level }) => indexOf(level) === indexOf(teamLevel));
  const next = tiers.find(({ level }) => indexOf(level) > indexOf(teamLevel));
  // With no higher tier left, a community that has a level is complete, and one without a level
  // stays at 0.
  if (!next?.threshold) return { level: teamLevel, progress: teamLevel ? 1 : 0 };
  const [lower, upper] = [Number(current?.threshold ?? 0), Number(next.threshold)];
  const volume = toUAmount(communityUsdtRaw, usdtDecimals);
  // At V1 with 500, between 1000 and 5000, the fraction is -0.125 and is raised to 0. Thresholds
  // that do not increase give 0 instead of a division by zero.
  const progress = upper > lower ? Math.min(1, Math.max(0, (volume - lower) / (upper - lower))) : 0;
  return { level: teamLevel, nextLevel: next.level, nextThreshold: next.threshold, progress };
}

/**
 * Numeric, so that V10 comes after V2. A missing or different name counts as 0, below V1.
 */
const indexOf = (level: string | undefined) => Number(/^V(\d+)$/i.exec(level ?? '')?.[1] ?? 0);
const toUAmount = (raw: string, decimals: number) => new BigNumber(raw).shiftedBy(-decimals).toNumber();
