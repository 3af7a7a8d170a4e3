import type { PerpsMarketData } from '@nembra/perps-controller';
import { getIntlDateTimeFormatter } from '~/util/intl';

const OPENS = 9 * 60 + 30;
const CLOSES = 16 * 60;
const EXCHANGE_TRADED: ReadonlySet<string | undefined> = new Set(['stock', 'index', 'etf']);

/** Whether the asset is traded on an exchange with opening hours, while its perpetual market is always open. */
export const followsMarketHours = ({ marketType }: Pick<PerpsMarketData, 'marketType'>): boolean =>
  EXCHANGE_TRADED.has(marketType);

const IN_NEW_YORK = {
  timeZone: 'America/New_York',
  weekday: 'short',
  year: 'numeric',
  month: 'numeric',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
} as const;

/** Whether the New York Stock Exchange is in its regular hours. Days with an early close are treated as full days. */
export function isStockExchangeOpen(now: number): boolean {
  const text = getIntlDateTimeFormatter('en-US', IN_NEW_YORK).format(now);
  const [weekday = '', ...figures] = /(\w{3})\D*(\d+)\/(\d+)\/(\d+)\D*(\d{2}):(\d{2})/.exec(text)?.slice(1) ?? [];
  const [month = 0, day = 0, year = 0, hours = 0, minutes = 0] = figures.map(Number);
  const time = hours * 60 + minutes;
  const isTradingDay = !['Sat', 'Sun'].includes(weekday) && !isHoliday({ weekday, month, day, year });
  return isTradingDay && time >= OPENS && time < CLOSES;
}

type CalendarDay = { weekday: string; month: number; day: number; year: number };

/** New Year's Day, Juneteenth, Independence Day and Christmas. */
const DATES: ReadonlySet<string> = new Set(['1/1', '6/19', '7/4', '12/25']);
/**
 * Month, weekday and its number in the month: Martin Luther King Jr. Day, Washington's Birthday, Labor Day and
 * Thanksgiving.
 */
const WEEKDAYS: ReadonlySet<string> = new Set(['1 Mon 3', '2 Mon 3', '9 Mon 1', '11 Thu 4']);

function isHoliday({ weekday, month, day, year }: CalendarDay): boolean {
  const isDate = (offset: number) => {
    const date = new Date(Date.UTC(year, month - 1, day + offset));
    return DATES.has(`${date.getUTCMonth() + 1}/${date.getUTCDate()}`);
  };
  // A holiday on a Sunday is observed on Monday, and one on a Saturday on Friday, except New Year's Day.
  if (isDate(0) || (weekday === 'Mon' && isDate(-1))) return true;
  if (weekday === 'Fri' && isDate(1) && day !== 31) return true;
  const isMemorialDay = month === 5 && weekday === 'Mon' && day > 24;
  return isMemorialDay || WEEKDAYS.has(`${month} ${weekday} ${Math.ceil(day / 7)}`) || isGoodFriday(month, day, year);
}

function isGoodFriday(month: number, day: number, year: number): boolean {
  if (month !== 3 && month !== 4) return false;
  // Easter is the Sunday after the first full moon of spring, which is calculated by the church calendar.
  const century = Math.floor(year / 100);
  const moon = (19 * (year % 19) + century - Math.floor(century / 4) - Math.floor((8 * century + 13) / 25) + 15) % 30;
  const fullMoon = moon - (moon > 28 || (moon === 28 && year % 19 > 10) ? 1 : 0);
  const sinceMarch21 = fullMoon + 7 - new Date(Date.UTC(year, 2, 21 + fullMoon)).getUTCDay();
  return Date.UTC(year, month - 1, day) === Date.UTC(year, 2, 21 + sinceMarch21 - 2);
}
