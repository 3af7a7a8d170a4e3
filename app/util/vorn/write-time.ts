import { strings } from '~/locales/i18n';
import { formatVornDisplayDateTime } from './display-time';

/** Writes a time of the programme with the name of its time zone, since all other times use the phone's. */
export const writeVornTime = (value: Date | number | string): string =>
  strings('vorn.new_york_time', { time: formatVornDisplayDateTime(value) });
