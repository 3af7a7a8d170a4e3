import { Text } from '@nembra/design-system';
import { formatUTCDateFromUnixTimestamp } from './formatUTCDate';

/** Takes whole seconds, as a number or, if too large for one, as a string of digits. */
export function InfoDate({ unixTimestamp }: { unixTimestamp: number | string }) {
  return <Text twClassName="shrink text-right">{String(formatUTCDateFromUnixTimestamp(unixTimestamp))}</Text>;
}
