/*
 * A sheet with a cancel and a confirm button, both of which close it through its ref. Only
 * confirming hands turnOn to the close call, so cancelling changes nothing. The work itself comes
 * from the route params: whoever opens the sheet supplies the functions for syncing and for
 * tracking.
 */
import { type BottomSheetRef, Button, ButtonRow, Text, TextColor, useControlWords } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useDispatch } from 'react-redux';
import { toggleBasicFunctionality } from '~/actions/settings';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { BACKUP_AND_SYNC_CONFIRM_TEST_IDS as ids } from '../testIds';

type Params = RouteParams[typeof RouteNames.SHEET.CONFIRM_TURN_ON_BACKUP_AND_SYNC];

/** Asks to turn on the outside services, which the user has switched off but syncing needs. */
export function ConfirmTurnOnBackupAndSyncSheet() {
  const words = useControlWords();
  const { goBack } = useNavigation();
  const dispatch = useDispatch();
  const sheet = useRef<BottomSheetRef>(null);
  const { enableBackupAndSync, trackEnableBackupAndSyncEvent } = useParams<Params>();

  // The order matters: the outside services are switched on in the store first, and only then is
  // syncing started, which depends on them. The promise is not awaited, so the sheet neither waits
  // for syncing to be enabled nor shows how it ended.
  function turnOn(): void {
    dispatch(toggleBasicFunctionality(true));
    trackEnableBackupAndSyncEvent();
    void enableBackupAndSync();
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('backupAndSync.confirm_title')}
      goBack={goBack}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => sheet.current?.onCloseBottomSheet()}>
            {words.cancel}
          </Button>
          <Button isFullWidth testID={ids.CONFIRM} onPress={() => sheet.current?.onCloseBottomSheet(turnOn)}>
            {strings('backupAndSync.confirm_button')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('backupAndSync.confirm_description')}</Text>
    </TitledSheet>
  );
}
