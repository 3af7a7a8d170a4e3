import { formatPrice, type PredictGame } from '@nembra/predict-controller';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';

/** The example stake on a card, in dollars. */
export const BET_AMOUNT = 100;

/** What the example stake would pay at a price. */
export const getPayoutDisplay = (price: number): string =>
  formatPrice(price > 0 && price < 1 ? BET_AMOUNT / price : BET_AMOUNT, { minimumDecimals: 2 });

export const getStakeDisplay = () => formatPrice(BET_AMOUNT);

const GAME_MINUTES: Readonly<Record<string, number>> = { nba: 48, nfl: 60, ucl: 90 };
const USUAL_GAME_MINUTES = 90;
const QUARTERS = 4;
const PLAYED_IN_QUARTERS: readonly string[] = ['nba', 'nfl'];

/** The minutes left in a game, if its clock shows them. */
export function getTimeRemaining(
  game: Pick<PredictGame, 'league' | 'status' | 'elapsed'> & Partial<Pick<PredictGame, 'period'>>,
  elapsed: string | null = game.elapsed,
  status: string = game.status,
): string | undefined {
  if (!elapsed || status !== 'ongoing') return undefined;
  const minutes = readMinutes(elapsed);
  if (minutes === undefined) return undefined;
  const { league, period } = game;
  const whole = Object.hasOwn(GAME_MINUTES, league) ? GAME_MINUTES[league]! : USUAL_GAME_MINUTES;
  if (!period || !PLAYED_IN_QUARTERS.includes(league)) return describeMinutes(whole - minutes);
  // The clock counts down each quarter. During breaks and overtime it does not tell the time left.
  const quarter = Number(/^Q([1-4])$/.exec(period)?.[1]);
  return quarter ? describeMinutes(((QUARTERS - quarter) * whole) / QUARTERS + minutes) : undefined;
}

const describeMinutes = (count: number) => strings('predict.card.minutes', { count: Math.max(0, count) });

function readMinutes(elapsed: string): number | undefined {
  if (elapsed.includes(':')) {
    const [minutes, seconds] = elapsed.split(':').map((part) => Number(part) || 0);
    return minutes! + (seconds! >= 30 ? 1 : 0);
  }
  // "90+3" counts as the ninetieth minute.
  const digits = /\d+/.exec(elapsed)?.[0];
  return digits === undefined ? undefined : Number(digits);
}

export const formatScheduledTime = (time: number | string): string =>
  getIntlDateTimeFormatter(getLocaleLanguageCode(), {
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
  }).format(new Date(time));

export const calculateTotalVolume = (entries: readonly { volume?: number | string }[]): number =>
  entries.reduce((sum, { volume }) => sum + (Number.parseFloat(String(volume)) || 0), 0);
