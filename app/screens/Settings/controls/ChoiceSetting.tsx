import { type BottomSheetRef, ListItem } from '@nembra/design-system';
import { type ReactNode, useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { Setting, type SettingProps } from './Setting';
import { useShowOverlay } from './SettingsPage';

export type Choice = { value: string; label: string };

type ChoiceProps = { title: string; choices: readonly Choice[]; value: string; onChange: (value: string) => void };

/** A setting with one of several values. */
export function ChoiceSetting({
  description,
  testID,
  ...choice
}: ChoiceProps & Pick<SettingProps, 'description' | 'testID'>) {
  const show = useShowOverlay();
  const { title, choices, value } = choice;
  return (
    <Setting title={title} description={description} testID={testID}>
      <FieldButton
        label={title}
        value={choices.find((other) => other.value === value)?.label ?? value}
        onPress={() => show((close) => <ChoiceSheet {...choice} onClose={close} />)}
      />
    </Setting>
  );
}

export function ChoiceSheet({
  title,
  choices,
  value,
  onChange,
  onClose,
  children,
}: ChoiceProps & { onClose: () => void; children?: ReactNode }) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={title} onClose={onClose}>
      {choices.map((choice) => (
        <ListItem
          key={choice.value}
          variant="one-line"
          title={choice.label}
          isSelected={choice.value === value}
          onPress={() => {
            if (choice.value !== value) onChange(choice.value);
            sheet.current?.onCloseBottomSheet();
          }}
        />
      ))}
      {children}
    </TitledSheet>
  );
}
