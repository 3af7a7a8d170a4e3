import type { Campaign } from '@nembra/rewards-controller';
import { strings } from '~/locales/i18n';
import { formatDateRemaining } from '../utils/formatUtils';

/** When a campaign begins, or ends: "Ends in 12d 4h". */
export function describeCampaignTime({ startDate, endDate }: Campaign): string {
  const untilStart = formatDateRemaining(startDate);
  if (untilStart) return endOnce(strings('rewards.campaign.starts_in', { time: untilStart }));
  const untilEnd = formatDateRemaining(endDate);
  return untilEnd
    ? endOnce(strings('rewards.campaign.ends_in', { time: untilEnd }))
    : strings('rewards.campaign.ended');
}

/** Some languages shorten the hours with a point, which then is the sentence's own. */
const endOnce = (sentence: string) => sentence.replace(/\.\.$/, '.');
