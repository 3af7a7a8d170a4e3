import { strings } from '~/locales/i18n';
import { formatVornDisplayDateTime } from './display-time';

/** A moment of the programme's books with the name of its zone, since all other times are the phone's. */
export const writeVornTime = (value: Date | number | string): string =>
  strings('vorn.new_york_time', { time: formatVornDisplayDateTime(value) });
