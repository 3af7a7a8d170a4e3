import { formatCents, formatPrice } from '@nembra/predict-controller';
import { Dimensions } from 'react-native';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';

/** The width beside a title and the average width of its letters, in points. */
const TITLE_MARGINS = 144;
const LETTER_WIDTH = 8.5;

/** Estimates how many lines a title will take, before it is laid out. */
export function estimateLineCount(text: string | undefined): number {
  const room = Math.floor((Dimensions.get('window').width - TITLE_MARGINS) / LETTER_WIDTH);
  let lines = 1;
  let length = 0;
  for (const word of (text ?? '').split(' ')) {
    const longer = length === 0 ? word.length : length + 1 + word.length;
    if (length > 0 && longer > room) {
      lines++;
      length = word.length;
    } else length = longer;
  }
  return lines;
}

/** "Tue, Dec 17" and "4:30 PM", in the user's language and time zone. */
export function formatGameStartTime(date: string | number | undefined): { date: string; time: string } {
  const start = new Date(date || Number.NaN);
  if (Number.isNaN(start.getTime())) return { date: 'TBD', time: '' };
  const write = (options: Intl.DateTimeFormatOptions) =>
    getIntlDateTimeFormatter(getLocaleLanguageCode(), options).format(start);
  return {
    date: write({ weekday: 'short', month: 'short', day: 'numeric' }),
    time: write({ hour: 'numeric', minute: '2-digit' }),
  };
}

/** Describes what a position cost, for the sheet that sells it. */
export function getCashoutInfoText({
  initialValue,
  avgPrice,
  outcomeSideText: outcome,
  outcomeGroupTitle,
}: {
  initialValue: number;
  avgPrice: number;
  outcomeSideText: string;
  outcomeGroupTitle?: string;
}): string {
  const texts = { amount: formatPrice(initialValue), outcome, initialPrice: formatCents(avgPrice) };
  // In a three-way game, "Yes" is shown as the team that the market is about.
  return outcomeGroupTitle && outcomeGroupTitle !== outcome
    ? strings('predict.cashout_info_multiple', { ...texts, outcomeGroupTitle })
    : strings('predict.cashout_info', texts);
}
