/*
 * Shows a sheet with a warning icon, an explanation and one button to acknowledge it. It only
 * informs: no choice is stored or changed here.
 */
import { type BottomSheetRef, Button, Icon, IconColor, IconSize, Text, TextColor } from '@nembra/design-system';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { DataCollectionBottomSheetSelectorsIDs as ids } from '../testIds';

/** Explains what happens when usage data are no longer used for marketing. */
export function DataCollectionSheet() {
  // The button closes the sheet through this ref instead of leaving the screen directly. Leaving
  // is the job of the onClose handler, so the button needs no navigation of its own.
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('app_settings.data_collection_off_title')}
      onClose={useCloseScreen()}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()} testID={ids.ACCEPT_BUTTON}>
          {strings('permissions.got_it')}
        </Button>
      }
    >
      <Icon
        name="Danger"
        size={IconSize.Xl}
        color={IconColor.WarningDefault}
        testID={ids.ICON_WARNING}
        twClassName="mb-3 self-center"
      />
      <Text color={TextColor.TextAlternative}>{strings('app_settings.data_collection_off_description')}</Text>
    </TitledSheet>
  );
}
