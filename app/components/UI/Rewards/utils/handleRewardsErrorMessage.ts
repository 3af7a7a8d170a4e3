import { RewardsRefusalError } from '@nembra/rewards-controller';
import { strings } from '~/locales/i18n';

const LONGEST = 200;

/** What went wrong, for people: the programme's own words where it has refused in words. */
export function handleRewardsErrorMessage(error: unknown): string {
  const refusal = [error, (error as Error | undefined)?.cause].find((one) => one instanceof RewardsRefusalError);
  if (!refusal) return strings('rewards.error.no_answer');
  // "Claim reward failed: 500" is for developers.
  const isInWords = refusal.status < 500 && !/: \d{3}$/.test(refusal.message);
  return isInWords ? refusal.message.slice(0, LONGEST) : strings('rewards.error.refused');
}
