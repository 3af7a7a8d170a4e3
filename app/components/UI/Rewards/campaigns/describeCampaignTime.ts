import type { Campaign } from '@nembra/rewards-controller';
import { strings } from '~/locales/i18n';
import { formatDateRemaining } from '../utils/formatUtils';

/** Returns when a campaign begins or ends, for example "Ends in 12d 4h". */
export function describeCampaignTime({ startDate, endDate }: Campaign): string {
  const untilStart = formatDateRemaining(startDate);
  if (untilStart) return endOnce(strings('rewards.campaign.starts_in', { time: untilStart }));
  const untilEnd = formatDateRemaining(endDate);
  return untilEnd
    ? endOnce(strings('rewards.campaign.ends_in', { time: untilEnd }))
    : strings('rewards.campaign.ended');
}

/** Some languages abbreviate hours with a point, which would double the one at the end of the sentence. */
const endOnce = (sentence: string) => sentence.replace(/\.\.$/, '.');
