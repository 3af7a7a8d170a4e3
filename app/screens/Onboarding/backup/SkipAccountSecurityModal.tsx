/*
 * Warns about continuing without a backup, and requires a ticked acknowledgement before the user
 * may do so. The opener supplies both callbacks as route params, so this sheet knows nothing of
 * what follows either answer. Both buttons close the sheet through its ref: skipping passes
 * `onConfirm` along, while cancelling passes nothing.
 */
import { BottomSheetHeader, Box, ButtonRow, ButtonVariant, Text, TextColor } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, useParams } from '~/util/navigation/navUtils';
import { Acknowledgement } from '../Acknowledgement';
import { SkipAccountSecurityModalSelectorsIDs as IDs } from '../testIds';

/**
 * The result is spread into `navigation.navigate`, with the params given by the opener.
 */
export const createSkipBackupNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.SKIP_ACCOUNT_SECURITY_MODAL,
);

/** Explains the risk of having no backup. Only the skip button continues; closing it in any other way cancels. */
export function SkipAccountSecurityModal() {
  // Functions cannot be serialized, so this route depends on an opener in the running app and
  // cannot be restored from saved state.
  const { onConfirm, onCancel } = useParams<{ onConfirm: () => void; onCancel: () => void }>();
  const sheet = useRef<BottomSheetRef>(null);
  // Starts unticked whenever the sheet is mounted, which keeps the skip button disabled at first.
  const [isUnderstood, setIsUnderstood] = useState(false);
  const title = strings('manual_backup_step_1.skip_title');
  // `onCancel` is called from `onClose` alone. The cancel button therefore just closes the sheet;
  // calling `onCancel` there as well would report the cancellation twice.
  return (
    <BottomSheet
      isScrollable
      ref={sheet}
      onClose={(isConfirmed) => !isConfirmed && onCancel()}
      accessibilityLabel={title}
      testID={IDs.CONTAINER}
    >
      <BottomSheetHeader>{title}</BottomSheetHeader>
      <Box twClassName="gap-6 px-6 pt-2">
        <Text color={TextColor.TextAlternative}>{strings('manual_backup_step_1.skip_description')}</Text>
        <Acknowledgement
          text={strings('manual_backup_step_1.skip_acknowledgement')}
          isChecked={isUnderstood}
          onChange={setIsUnderstood}
          testID={IDs.iOS_SKIP_BACKUP_BUTTON_ID}
          textTestID={IDs.ANDROID_SKIP_BACKUP_BUTTON_ID}
        />
        <ButtonRow>
          <NoticeAction
            label={strings('manual_backup_step_1.skip_confirm')}
            variant={ButtonVariant.Secondary}
            isDisabled={!isUnderstood}
            onPress={() => sheet.current?.onCloseBottomSheet(onConfirm)}
            testID={IDs.SKIP_BUTTON}
          />
          <NoticeAction
            label={strings('manual_backup_step_1.skip_cancel')}
            onPress={() => sheet.current?.onCloseBottomSheet()}
            testID={IDs.CANCEL_BUTTON}
          />
        </ButtonRow>
      </Box>
    </BottomSheet>
  );
}
