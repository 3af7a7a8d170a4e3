import { Text } from '@nembra/design-system';
import { formatUTCDateFromUnixTimestamp } from './formatUTCDate';

/** Takes whole seconds, as a number or in digits when they may be too many for one. */
export function InfoDate({ unixTimestamp }: { unixTimestamp: number | string }) {
  return <Text twClassName="shrink text-right">{String(formatUTCDateFromUnixTimestamp(unixTimestamp))}</Text>;
}
