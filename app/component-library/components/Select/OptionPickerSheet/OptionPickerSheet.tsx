import { type BottomSheetRef, ListItem } from '@nembra/design-system';
import { type ReactNode, useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import type { Overlay } from './useOverlay';

export type Option = { value: string; label: string };

type OptionsProps = { title: string; options: readonly Option[]; value: string; onChange: (value: string) => void };

export type OptionPickerSheetProps = OptionsProps & {
  /** Shows the sheet above the page. Create it with `useOverlay`. */
  show: (overlay: Overlay) => void;
};

/** A field whose value is chosen in a sheet. */
export function OptionPickerSheet({ show, ...props }: OptionPickerSheetProps) {
  const { title, options, value } = props;
  return (
    <FieldButton
      label={title}
      value={options.find((other) => other.value === value)?.label ?? value}
      onPress={() => show((close) => <OptionsSheet {...props} onClose={close} />)}
    />
  );
}

export function OptionsSheet({
  title,
  options,
  value,
  onChange,
  onClose,
  children,
}: OptionsProps & { onClose: () => void; children?: ReactNode }) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={title} onClose={onClose}>
      {options.map((option) => (
        <ListItem
          key={option.value}
          variant="one-line"
          title={option.label}
          isSelected={option.value === value}
          onPress={() => {
            if (option.value !== value) onChange(option.value);
            sheet.current?.onCloseBottomSheet();
          }}
        />
      ))}
      {children}
    </TitledSheet>
  );
}
