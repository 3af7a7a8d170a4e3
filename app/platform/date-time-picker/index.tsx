import NativeDateTimePicker from '@react-native-community/datetimepicker';
import { useLayoutEffect, useRef, useState } from 'react';
import type { DateTimePickerProps } from './types';

export type { DateTimePickerProps } from './types';

/** Opens the system's dialog. */
export function DateTimePicker({ onChange, accessibilityLabel: _label, ...props }: DateTimePickerProps) {
  const latest = useRef(onChange);
  useLayoutEffect(() => {
    latest.current = onChange;
  });
  // Keep the first values: the library resets an open dialog whenever one of them changes.
  const [first] = useState(() => ({
    value: props.value,
    onValueChange: (_event: unknown, date: Date) => latest.current({ type: 'set' }, date),
    onDismiss: () => latest.current({ type: 'dismissed' }, props.value),
  }));
  return <NativeDateTimePicker {...props} {...first} />;
}
