import { HelpText, Input, SelectButton, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { RecurringScheduleErrorCode as Code } from '~/util/swaps';
import type { RecurringIntervalParams } from './RecurringIntervalSheet';
import { type RecurringSchedule, validateRecurringSchedule } from './schedule';
import { RecurringScheduleFieldsSelectorsIDs as IDs } from './testIds';

const { MODALS } = RouteNames.BRIDGE;

const EVERY_ERRORS: readonly (Code | undefined)[] = [
  Code.EveryInvalid,
  Code.EveryExceedsUnitMax,
  Code.DurationExceedsMax,
];
const REPEAT_ERRORS: readonly (Code | undefined)[] = [Code.RepeatInvalid, Code.DurationExceedsMax];

type RecurringScheduleFieldsProps = { schedule: RecurringSchedule; onChange(schedule: RecurringSchedule): void };

export function RecurringScheduleFields({ schedule, onChange }: RecurringScheduleFieldsProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const chooseUnit = () => {
    const params: RecurringIntervalParams = {
      unit: schedule.unit,
      onConfirm: (unit) => onChange({ ...schedule, unit }),
    };
    navigate(MODALS.ROOT, { screen: MODALS.RECURRING_INTERVAL_MODAL, params });
  };
  const error = validateRecurringSchedule(schedule);
  return (
    <View testID={IDs.CONTAINER} style={tw('gap-2')}>
      <View style={tw('flex-row gap-2')}>
        <RecurringNumberCard
          label={strings('bridge.recurring.every')}
          value={schedule.every}
          onChange={(every) => onChange({ ...schedule, every })}
          hasError={EVERY_ERRORS.includes(error)}
          testID={IDs.EVERY_CARD}
          inputTestID={IDs.EVERY_INPUT}
        >
          <SelectButton variant="bare" size="sm" onPress={chooseUnit} testID={IDs.EVERY_UNIT_BUTTON}>
            {strings(`bridge.recurring.unit_${schedule.unit}`)}
          </SelectButton>
        </RecurringNumberCard>
        <RecurringNumberCard
          label={strings('bridge.recurring.repeat')}
          value={schedule.repeat}
          onChange={(repeat) => onChange({ ...schedule, repeat })}
          hasError={REPEAT_ERRORS.includes(error)}
          testID={IDs.REPEAT_CARD}
          inputTestID={IDs.REPEAT_INPUT}
        >
          <Text color={TextColor.TextAlternative} testID={IDs.REPEAT_TIMES_LABEL}>
            {strings('bridge.recurring.times')}
          </Text>
        </RecurringNumberCard>
      </View>
      {error ? <HelpText severity="danger">{strings(`bridge.recurring.error.${error}`)}</HelpText> : null}
    </View>
  );
}

type RecurringNumberCardProps = {
  label: string;
  value: string;
  onChange(value: string): void;
  hasError: boolean;
  testID: string;
  inputTestID: string;
  children: ReactNode;
};

function RecurringNumberCard({
  label,
  value,
  onChange,
  hasError,
  testID,
  inputTestID,
  children,
}: RecurringNumberCardProps) {
  const tw = useTailwind();
  return (
    <View
      testID={testID}
      style={tw(
        'flex-1 gap-1 rounded-xl border bg-section p-4',
        hasError ? 'border-error-default' : 'border-transparent',
      )}
    >
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {label}
      </Text>
      <View style={tw('flex-row items-center gap-2')}>
        <View style={tw('flex-1')}>
          <Input
            value={value}
            onChangeText={(text) => onChange(text.replace(/\D/g, ''))}
            inputMode="numeric"
            accessibilityLabel={label}
            isError={hasError}
            testID={inputTestID}
          />
        </View>
        {children}
      </View>
    </View>
  );
}
