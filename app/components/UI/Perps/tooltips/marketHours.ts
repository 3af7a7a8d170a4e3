import type { PerpsMarketData } from '@nembra/perps-controller';
import { getIntlDateTimeFormatter } from '~/util/intl';

const OPENS = 9 * 60 + 30;
const CLOSES = 16 * 60;
const EXCHANGE_TRADED: ReadonlySet<string | undefined> = new Set(['stock', 'index', 'etf']);

/** Markets whose assets are traded on an exchange that closes, while the market itself never does. */
export const followsMarketHours = ({ marketType }: Pick<PerpsMarketData, 'marketType'>): boolean =>
  EXCHANGE_TRADED.has(marketType);

/** Whether New York's stock exchange is in its regular hours. Its holidays are not known here. */
export function isStockExchangeOpen(now: number): boolean {
  const options = {
    timeZone: 'America/New_York',
    weekday: 'short',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  } as const;
  const [day = '', hours = '', minutes = ''] =
    /(\w{3})\D*(\d{2}):(\d{2})/.exec(getIntlDateTimeFormatter('en-US', options).format(now))?.slice(1) ?? [];
  const time = Number(hours) * 60 + Number(minutes);
  return !['Sat', 'Sun'].includes(day) && time >= OPENS && time < CLOSES;
}
