import NativeDateTimePicker from '@react-native-community/datetimepicker';
import type { DateTimePickerProps } from './types';

export type { DateTimePickerProps } from './types';

/** On the phone it is a dialog of the system's. */
export function DateTimePicker({ onChange, accessibilityLabel: _label, ...props }: DateTimePickerProps) {
  return (
    <NativeDateTimePicker
      {...props}
      onValueChange={(_event, date) => onChange({ type: 'set' }, date)}
      onDismiss={() => onChange({ type: 'dismissed' }, props.value)}
    />
  );
}
