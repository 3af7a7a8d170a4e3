/*
 * Shows a titled setting whose value is picked from a sheet, which opens through the overlay
 * function of the surrounding page.
 */
import {
  OptionPickerSheet,
  type OptionPickerSheetProps,
} from '~/component-library/components/Select/OptionPickerSheet';
import { Setting, type SettingProps } from './Setting';
import { useShowOverlay } from './SettingsPage';

/**
 * The title serves twice: as the heading of the setting and, still inside choice, as a prop of the
 * picker.
 */
export function ChoiceSetting({
  description,
  testID,
  ...choice
}: Omit<OptionPickerSheetProps, 'show'> & Pick<SettingProps, 'description' | 'testID'>) {
  return (
    <Setting title={choice.title} description={description} testID={testID}>
      <OptionPickerSheet {...choice} show={useShowOverlay()} />
    </Setting>
  );
}
