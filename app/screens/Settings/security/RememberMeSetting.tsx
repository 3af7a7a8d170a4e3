/*
 * Lets the user choose whether the wallet opens without a check. The switch shows a flag from the
 * Redux store, and moving it opens RememberMeModal with the wanted position. The modal takes the
 * password, has Authentication store it under the matching type, and sets the flag only after
 * that. A failure therefore leaves the flag, and with it the switch, as it was.
 */
import { type BottomSheetRef, Button, Text, TextColor, toast } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setAllowLoginWithRememberMe } from '~/actions/security';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { PasswordEntry } from '~/components/UI/PasswordInput';
import {
  Authentication,
  AuthenticationType,
  getUnlockWalletErrorType,
  UnlockWalletErrorType,
} from '~/core/Authentication';
import { strings } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { SecurityOptionToggle } from '../controls/Setting';
import { useShowOverlay } from '../controls/SettingsPage';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

/** Both directions need the password, because it is stored again: readable without a check, or not at all. */
export function RememberMeSetting() {
  // The overlay passes its own close function to the modal, which hands it on to the sheet as
  // onClose.
  const show = useShowOverlay();
  return (
    <SecurityOptionToggle
      switchTestID={ids.REMEMBER_ME_TOGGLE}
      title={strings('app_settings.remember_me.title')}
      description={strings('app_settings.remember_me.description')}
      value={useSelector((state: RootState) => state.security.allowLoginWithRememberMe)}
      onOptionUpdated={(isWanted) => show((close) => <RememberMeModal isWanted={isWanted} onClose={close} />)}
    />
  );
}

/**
 * isWanted is fixed when the sheet opens and selects the texts, the action and the new value of
 * the flag.
 */
function RememberMeModal({ isWanted, onClose }: { isWanted: boolean; onClose: () => void }) {
  const dispatch = useDispatch();
  const sheet = useRef<BottomSheetRef>(null);
  const [password, setPassword] = useState('');
  const [isBusy, setIsBusy] = useState(false);

  async function confirm(): Promise<void> {
    // The submit key of the field reaches this function too, so an empty password or a second
    // press during the work has to be stopped here.
    if (!password || isBusy) return;
    setIsBusy(true);
    try {
      await (isWanted ? turnOn(password) : turnOff(password));
      // Must follow the awaited call: dispatched earlier, the flag would claim a change that may
      // still fail.
      dispatch(setAllowLoginWithRememberMe(isWanted));
    } catch (error) {
      AppLogger.error(
        error,
        isWanted ? 'Failed to enable remember me' : 'Failed to restore auth preference when disabling remember me',
      );
      // A wrong password has already been reported.
      if (getUnlockWalletErrorType(error) !== UnlockWalletErrorType.INVALID_PASSWORD) {
        toast({ title: strings('app_settings.change_failed'), severity: 'danger' });
      }
    }
    // Closes after a failure as well, which is why the failure is told in a toast and not below
    // the field.
    sheet.current?.onCloseBottomSheet();
    setIsBusy(false);
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('app_settings.remember_me.title')}
      isInteractable={!isBusy}
      onClose={onClose}
      footer={
        <Button
          isFullWidth
          testID={ids.REMEMBER_ME_CONFIRM_BUTTON}
          isDisabled={!password}
          isLoading={isBusy}
          onPress={confirm}
        >
          {strings(isWanted ? 'app_settings.turn_on' : 'app_settings.turn_off')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative} twClassName="pb-4">
        {strings(isWanted ? 'app_settings.remember_me.turn_on_warning' : 'app_settings.remember_me.turn_off_warning')}
      </Text>
      <PasswordEntry
        testID={ids.REMEMBER_ME_PASSWORD_INPUT}
        password={password}
        onPasswordChange={setPassword}
        onSubmit={confirm}
        warningMessage=""
      />
    </TitledSheet>
  );
}

/**
 * Returns the promise without catching, so that confirm handles a rejection.
 */
function turnOn(password: string): Promise<void> {
  return Authentication.updateAuthPreference({ authType: AuthenticationType.REMEMBER_ME, password });
}

/**
 * Goes to the plain PASSWORD type, whatever type was in use before remember me.
 */
async function turnOff(password: string): Promise<void> {
  await Authentication.updateAuthPreference({ authType: AuthenticationType.PASSWORD, password });
  // The remembered former type is removed only once the new preference is stored; if the update
  // rejects, the entry stays.
  await KeyValueStorage.removeItem(StorageKeyNames.PREVIOUS_AUTH_TYPE_BEFORE_REMEMBER_ME);
}
