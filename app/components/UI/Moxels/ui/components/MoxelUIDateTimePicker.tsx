/*
 * Lets the user choose a date, a time or both, and stores the choice as an ISO string in the
 * Moxel's interface state. The phone's picker asks for one thing at a time, so "datetime" takes
 * two steps, which the pure function answerPicker works out from each answer. The component keeps
 * that progress in local state and writes to the field only once a selection is complete.
 */
import { useTailwind } from '@nembra/design-system';
import { getIntlDateTimeFormatter } from '@nembra/primitives';
import { useState } from 'react';
import { View } from 'react-native';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { locale, strings } from '~/locales/i18n';
import { DateTimePicker } from '~/platform/date-time-picker';
import { useMoxelInput } from '../MoxelInterfaceProvider';
import { useFieldLabel } from './inputs';

export type DateTimeKind = 'date' | 'time' | 'datetime';

const DAY: Intl.DateTimeFormatOptions = { year: 'numeric', month: 'numeric', day: 'numeric' };
const TIME: Intl.DateTimeFormatOptions = { hour: 'numeric', minute: '2-digit' };
const FORMATS: Readonly<Record<string, Intl.DateTimeFormatOptions>> = {
  date: DAY,
  time: TIME,
  datetime: { ...DAY, ...TIME },
};

export function formatDateForDisplay(date: Date | undefined, kind: string): string | undefined {
  // The kind is any string here; the own-property test keeps an inherited name such as
  // "constructor" from counting as a format.
  const format = Object.hasOwn(FORMATS, kind) ? FORMATS[kind] : undefined;
  return date && format && getIntlDateTimeFormatter(locale, format).format(date);
}

export type PickerState = {
  isShown: boolean;
  /**
   * What the picker asks for now. It changes only for "datetime"; the other kinds keep their first
   * step.
   */
  step: 'date' | 'time';
  /** The selection so far, not yet the field's value. */
  pending: Date;
  committed?: Date;
};

/** Next state after an answer of the phone's picker, which asks for either a day or a time. */
export function answerPicker(
  state: PickerState,
  kind: DateTimeKind,
  { type }: { type: string },
  date: Date | undefined,
): PickerState {
  if (!date) return state;
  const isSet = type === 'set';
  if (kind === 'datetime' && isSet) {
    // The day alone is not committed. For 5 March at 14:30, the first answer stores the day as
    // pending and moves on to "time"; the second commits the date it brings and closes the picker.
    if (state.step === 'date') return { ...state, pending: date, step: 'time' };
    return { ...state, pending: date, committed: date, step: 'date', isShown: false };
  }
  if (kind === 'datetime' && type === 'dismissed') {
    // Dismissing the time goes back to the day; dismissing the day closes the picker and discards
    // the pending selection.
    if (state.step === 'time') return { ...state, step: 'date' };
    return { ...state, isShown: false, pending: state.committed ?? new Date() };
  }
  // A single-step kind closes after any answer with a date, but commits it only if it was set.
  return { ...state, isShown: false, ...(isSet && { pending: date, committed: date }) };
}

export function MoxelUIDateTimePicker({
  form,
  type = 'datetime',
  name,
  placeholder = strings('moxels.choose'),
  disabled,
  disablePast,
  disableFuture,
}: {
  form?: string;
  type?: DateTimeKind;
  name: string;
  placeholder?: string;
  disabled?: boolean;
  disablePast?: boolean;
  disableFuture?: boolean;
}) {
  const tw = useTailwind();
  const { label = placeholder } = useFieldLabel();
  const [value, setValue] = useMoxelInput<string>(name, form);
  // Read from the field on each render, so a value that the Moxel changes is picked up too.
  const committed = readDate(value);
  const firstStep = type === 'time' ? 'time' : 'date';
  const [state, setState] = useState<PickerState>({ isShown: false, step: firstStep, pending: new Date() });

  const answer = (event: { type: string }, date?: Date) => {
    // The field's value replaces the committed date in local state, which may be older.
    const next = answerPicker({ ...state, committed }, type, event, date);
    setState(next);
    // Compares object identity: answerPicker passes the same Date on unless the user has set a new
    // one. The ISO string is in UTC, so 14:30 at UTC+2 is stored as 12:30Z.
    if (next.committed && next.committed !== committed) setValue(next.committed.toISOString());
  };
  // The picker's key is the step, so moving from day to time mounts a new picker. Each press on
  // the field starts again at the first step.
  return (
    <View style={tw('gap-2')}>
      <FieldButton
        label={label}
        value={formatDateForDisplay(committed, type)}
        placeholder={placeholder}
        isDisabled={disabled}
        onPress={() =>
          setState({ isShown: !state.isShown, step: firstStep, pending: committed ?? new Date(), committed })
        }
      />
      {state.isShown ? (
        <DateTimePicker
          key={state.step}
          value={state.pending}
          mode={state.step}
          minimumDate={disablePast ? new Date() : undefined}
          maximumDate={disableFuture ? new Date() : undefined}
          onChange={answer}
          accessibilityLabel={label}
        />
      ) : null}
    </View>
  );
}

function readDate(text: string | undefined): Date | undefined {
  const date = typeof text === 'string' ? new Date(text) : undefined;
  // Unreadable text gives a Date whose time is NaN, and formatting that would throw a RangeError.
  // It counts as no value instead.
  return date && !Number.isNaN(date.getTime()) ? date : undefined;
}
