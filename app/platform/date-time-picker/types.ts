import type { ComponentType } from 'react';

export type DateTimePickerProps = {
  value: Date;
  mode: 'date' | 'time';
  minimumDate?: Date;
  maximumDate?: Date;
  /** "set" if the user has chosen a value, "dismissed" if they have cancelled. */
  onChange(event: { type: 'set' | 'dismissed' }, date?: Date): void;
  /** The label of the browser's input field. */
  accessibilityLabel?: string;
};

/** Asks for a date or a time while it is mounted. */
export type DateTimePicker = ComponentType<DateTimePickerProps>;
