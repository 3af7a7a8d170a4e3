import { withoutUndefined } from '@nembra/primitives';
import { isAbsent, readOptional, requireVornList, requireVornObject, requireVornString } from '../fields';
import { invalidVornField, VornApiError } from '../VornApiError';
import type { VornTeamRules, VornTeamTier } from './types';

const TEAM_LEVELS = ['V1', 'V2', 'V3', 'V4', 'V5', 'V6', 'V7', 'V8', 'V9'];

/** Only the levels: without data from the back end, a threshold or a rate would be a false promise. */
export const DEFAULT_VORN_TEAM_RULES: VornTeamRules = { teamTiers: TEAM_LEVELS.map((level) => ({ level })) };

export function parseVornTeamTierList(list: unknown, name: string): VornTeamTier[] {
  const label = `public configuration teamRules.${name}`;
  const seen = new Set<string>();
  return (readOptional(requireVornList, list, label) ?? []).map((entry) => {
    const data = requireVornObject(entry, label);
    const level = requireVornString(data.level, `${label} level`).toUpperCase();
    if (!TEAM_LEVELS.includes(level)) throw invalidVornField(`${label} level ${level}`);
    if (seen.has(level)) throw new VornApiError(`Duplicate VORN ${label} level ${level}`);
    seen.add(level);
    const read = (field: string) => parseOptionalPositiveInteger(data[field], `${label} ${level} ${field}`);
    return withoutUndefined({
      level,
      threshold: read('threshold'),
      rateNumerator: read('rateNumerator'),
      rateDenominator: read('rateDenominator'),
    });
  });
}

/** A positive integer without leading zeros, or undefined for an empty value. */
export function parseOptionalPositiveInteger(value: unknown, label: string): string | undefined {
  if (isAbsent(value)) return undefined;
  if (typeof value !== 'string' && !Number.isSafeInteger(value)) throw invalidVornField(label);
  const text = String(value).trim();
  if (text === '') return undefined;
  const [, digits] = /^0*([1-9]\d*)$/.exec(text) ?? [];
  if (!digits) throw invalidVornField(label);
  return digits;
}
