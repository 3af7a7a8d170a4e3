/*
 * Renders an uncontrolled input of type date or time and reports through `onChange`. Enter and the
 * loss of focus both lead to `choose`, which reads the field's text and applies it to a copy of
 * `value`.
 */
import { type KeyboardEvent, useEffect, useRef } from 'react';
import type { DateTimePickerProps } from './types';

export type { DateTimePickerProps } from './types';

const pad = (value: number) => String(value).padStart(2, '0');
/**
 * Uses the local parts of the date, since `toISOString` converts to UTC and could give a
 * neighbouring day. Months count from 0, so 6 May 1984 has month 4 and becomes '1984-05-06'.
 */
const toDay = (date: Date) => `${date.getFullYear()}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`;

/** In the browser, an input field. Enter accepts the value, Escape dismisses it. */
export function DateTimePicker({
  value,
  mode,
  minimumDate,
  maximumDate,
  onChange,
  accessibilityLabel,
}: DateTimePickerProps) {
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => field.current?.focus(), []);

  const choose = () => {
    const text = field.current?.value;
    // An incomplete entry reads as an empty text, and a day outside the limits is invalid. Neither
    // is reported.
    if (!text || !field.current?.validity.valid) return;
    // The copy keeps what the field does not show: a new day keeps its time, and a new time its
    // day.
    const date = new Date(value);
    if (mode === 'time') {
      const [hours = 0, minutes = 0] = text.split(':').map(Number);
      date.setHours(hours, minutes, 0, 0);
    } else {
      const [year = 0, month = 1, day = 1] = text.split('-').map(Number);
      // Set all three parts at once: set one by one, a passing date such as 31 February would roll
      // over into March.
      date.setFullYear(year, month - 1, day);
    }
    onChange({ type: 'set' }, date);
  };
  const answerKey = ({ key }: KeyboardEvent) => {
    if (key === 'Enter') choose();
    if (key === 'Escape') onChange({ type: 'dismissed' }, value);
  };

  return (
    <input
      ref={field}
      type={mode}
      aria-label={accessibilityLabel}
      defaultValue={mode === 'time' ? `${pad(value.getHours())}:${pad(value.getMinutes())}` : toDay(value)}
      min={mode === 'date' && minimumDate ? toDay(minimumDate) : undefined}
      max={mode === 'date' && maximumDate ? toDay(maximumDate) : undefined}
      onKeyDown={answerKey}
      onBlur={choose}
      style={{ font: 'inherit', padding: 12, borderRadius: 12, border: '1px solid currentColor', background: 'none' }}
    />
  );
}
