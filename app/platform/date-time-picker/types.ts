import type { ComponentType } from 'react';

export type DateTimePickerProps = {
  value: Date;
  mode: 'date' | 'time';
  minimumDate?: Date;
  maximumDate?: Date;
  /** "set" when the user has chosen, "dismissed" when they have turned away. */
  onChange(event: { type: 'set' | 'dismissed' }, date?: Date): void;
  /** Says what is chosen, where the choice stands on the page. */
  accessibilityLabel?: string;
};

/** Asks for a day or for a time of day as long as it is mounted. */
export type DateTimePicker = ComponentType<DateTimePickerProps>;
