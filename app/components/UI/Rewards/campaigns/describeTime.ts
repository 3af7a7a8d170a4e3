/*
 * Words the timing of a campaign by the time left until its start or, once there is none, until
 * its end; with neither left, it says that the campaign has ended.
 */
import type { Campaign } from '@nembra/rewards-controller';
import { strings } from '~/locales/i18n';
import { formatDateRemaining } from '../utils/formatUtils';

/** When a campaign begins, or ends: "Ends in 12d 4h". */
export function describeTime({ startDate, endDate }: Campaign): string {
  const untilStart = formatDateRemaining(startDate);
  if (untilStart) return strings('rewards.campaign.starts_in', { time: untilStart });
  const untilEnd = formatDateRemaining(endDate);
  return untilEnd ? strings('rewards.campaign.ends_in', { time: untilEnd }) : strings('rewards.campaign.ended');
}
