import { correctedNow } from '@nembra/controller-host';
import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { useState } from 'react';
import { useInterval } from '~/hooks/useInterval';
import { PerpsMarketDetailsViewSelectorsIDs as ids } from '../testIds';

const HOUR_MS = 3_600_000;

/**
 * The time until the next funding payment, such as "12:07" or "3:12:07". If the given time has passed, it counts to the
 * next interval.
 */
export function formatTimeUntilFunding(
  { nextFundingTime, fundingIntervalHours = 1 }: { nextFundingTime?: number; fundingIntervalHours?: number },
  now: number,
): string {
  const interval = Math.max(1, fundingIntervalHours) * HOUR_MS;
  // Without a given time, payments are made on the hour.
  const known = nextFundingTime ?? Math.ceil(now / HOUR_MS) * HOUR_MS;
  const late = Math.max(0, Math.ceil((now - known) / interval));
  const seconds = Math.max(0, Math.floor((known + late * interval - now) / 1_000));
  const [hours, minutes] = [Math.floor(seconds / 3_600), Math.floor(seconds / 60) % 60];
  const rest = [hours > 0 ? twoDigits(minutes) : String(minutes), twoDigits(seconds % 60)].join(':');
  return hours > 0 ? `${hours}:${rest}` : rest;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

export function FundingCountdown(props: { nextFundingTime?: number; fundingIntervalHours?: number }) {
  const [now, setNow] = useState(correctedNow);
  useInterval(() => setNow(correctedNow()), { delay: 1_000 });
  return (
    <Text
      variant={TextVariant.BodySm}
      color={TextColor.TextAlternative}
      style={{ marginLeft: 2 }}
      testID={ids.FUNDING_COUNTDOWN}
    >
      {formatTimeUntilFunding(props, now)}
    </Text>
  );
}
