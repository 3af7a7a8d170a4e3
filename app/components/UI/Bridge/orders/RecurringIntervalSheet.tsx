import { type BottomSheetRef, Button, ListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { RECURRING_UNITS, type RecurringUnit } from './schedule';
import { RecurringIntervalSheetSelectorsIDs as IDs } from './testIds';

export type RecurringIntervalParams = { unit: RecurringUnit; onConfirm(unit: RecurringUnit): void };

export function RecurringIntervalSheet() {
  const navigation = useNavigation();
  const { unit, onConfirm } = useParams<RecurringIntervalParams>();
  const sheet = useRef<BottomSheetRef>(null);
  const [chosen, setChosen] = useState(unit);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('bridge.recurring.every')}
      goBack={() => goBackIfFocused(navigation)}
      closeButtonProps={{ testID: IDs.CLOSE_BUTTON }}
      testID={IDs.SHEET}
      footer={
        <Button
          isFullWidth
          onPress={() => sheet.current?.onCloseBottomSheet(() => onConfirm(chosen))}
          testID={IDs.CONFIRM_BUTTON}
        >
          {strings('bridge.recurring.confirm')}
        </Button>
      }
    >
      {RECURRING_UNITS.map((option) => (
        <ListItem
          key={option}
          variant="one-line"
          title={strings(`bridge.recurring.unit_${option}`)}
          isSelected={option === chosen}
          onPress={() => setChosen(option)}
          testID={IDs.OPTION(option)}
        />
      ))}
    </TitledSheet>
  );
}
