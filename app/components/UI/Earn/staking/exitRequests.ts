import { correctedNow } from '@nembra/controller-host';
import { type ExitRequest, getWaitingAssets, isExitRequestClaimable } from '@nembra/earn-controller';
import { DAY, HOUR, MINUTE } from '~/constants/time';
import { strings } from '~/locales/i18n';

export type UnstakingRequest = ExitRequest & { /** In wei. */ assetsToDisplay: string };
export type TimeRemaining = { days: number; hours: number; minutes: number };

/** Splits exit requests into pending ones, with their worth, and claimable ones. */
export function filterExitRequests(requests: readonly ExitRequest[], exchangeRate: string) {
  const unstakingRequests: UnstakingRequest[] = [];
  const claimableRequests: ExitRequest[] = [];
  for (const request of requests) {
    if (isExitRequestClaimable(request)) claimableRequests.push(request);
    else unstakingRequests.push({ ...request, assetsToDisplay: getWaitingAssets(request, exchangeRate).toFixed() });
  }
  return { unstakingRequests, claimableRequests };
}

/** No exit takes this long: a later time is an error of the service. */
const LONGEST_EXIT = 365 * DAY;

/**
 * Time left until a timestamp, given in milliseconds as text. Zero when it has passed, is unreadable or too far ahead.
 */
export function getTimeRemaining(timestamp: string, now = correctedNow()): TimeRemaining {
  const wait = Number(timestamp) - now;
  const left = wait > 0 && wait <= LONGEST_EXIT ? wait : 0;
  return {
    days: Math.floor(left / DAY),
    hours: Math.floor((left % DAY) / HOUR),
    minutes: Math.floor((left % HOUR) / MINUTE),
  };
}

export function renderUnstakingTimeRemaining({ days, hours, minutes }: TimeRemaining, amountEth: string): string {
  const amount = { amountEth };
  if (!days && !hours && !minutes) return strings('stake.banner_text.unstaking_in_progress.default', amount);
  const base = strings('stake.banner_text.unstaking_in_progress.base', amount);
  const tail = strings('stake.banner_text.unstaking_in_progress.to_claim_it');
  const daysPart = days ? `${days} ${strings(days === 1 ? 'stake.day' : 'stake.days')}` : '';
  const hoursPart = hours ? `${hours} ${strings(hours === 1 ? 'stake.hour' : 'stake.hours')}` : '';
  const joiner = days && hours ? ` ${strings('stake.banner_text.unstaking_in_progress.and')} ` : '';
  const minutesPart = `${strings('stake.banner_text.approximately')} ${minutes} ${strings(minutes === 1 ? 'stake.minute' : 'stake.minutes')}`;
  const time = days || hours ? `${daysPart}${joiner}${hoursPart}` : minutesPart;
  return `${base} ${time} ${tail}`.trim();
}
