import NativeDateTimePicker from '@react-native-community/datetimepicker';
import { useLayoutEffect, useRef, useState } from 'react';
import type { DateTimePickerProps } from './types';

export type { DateTimePickerProps } from './types';

/** On the phone it is a dialog of the system's. */
export function DateTimePicker({ onChange, accessibilityLabel: _label, ...props }: DateTimePickerProps) {
  const latest = useRef(onChange);
  useLayoutEffect(() => {
    latest.current = onChange;
  });
  // The library puts an open dialog back to its first day whenever one of these is new.
  const [first] = useState(() => ({
    value: props.value,
    onValueChange: (_event: unknown, date: Date) => latest.current({ type: 'set' }, date),
    onDismiss: () => latest.current({ type: 'dismissed' }, props.value),
  }));
  return <NativeDateTimePicker {...props} {...first} />;
}
