import { RewardsRefusalError } from '@nembra/rewards-controller';
import { strings } from '~/locales/i18n';

const LONGEST = 200;

/** Returns the error text for the user: the programme's own text if it has refused with one. */
export function handleRewardsErrorMessage(error: unknown): string {
  const refusal = [error, (error as Error | undefined)?.cause].find((one) => one instanceof RewardsRefusalError);
  if (!refusal) return strings('rewards.error.no_answer');
  // A text such as "Claim reward failed: 500" is meant for developers.
  const isInWords = refusal.status < 500 && !/: \d{3}$/.test(refusal.message);
  return isInWords ? refusal.message.slice(0, LONGEST) : strings('rewards.error.refused');
}
