/*
 * Revokes the permissions of the connected sites and apps after a confirmation, and leaves those
 * of Moxels alone. The button opens a dialog in the overlay, and its danger button closes the
 * dialog and starts the clearing. The clearing goes through the subjects one by one and ends with
 * a single toast that covers them all.
 */
import { Button, Dialog, toast, useTailwind } from '@nembra/design-system';
import { isMoxelId } from '@nembra/moxel-utils';
import { View } from 'react-native';
import { useDispatch } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { Setting } from '../controls/Setting';
import { useShowOverlay } from '../controls/SettingsPage';
import { ClearPrivacyModalSelectorsIDs, SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

/** Revokes the permissions of all sites and apps. */
export function ClearPrivacyData() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const show = useShowOverlay();

  function clear(): void {
    // This dispatch comes first and is not undone if a revocation below fails.
    dispatch({ type: 'CLEAR_HOSTS' });
    const { PermissionController } = EngineHolder.context;
    // Starts as success, and a single failure turns it to danger for good, so the toast reports
    // success only if no revocation threw.
    let severity: 'success' | 'danger' = 'success';
    // Moxels are part of the wallet, and would stop working.
    for (const origin of PermissionController.getSubjectNames().filter((name) => !isMoxelId(name))) {
      // The try is inside the loop so that one failing origin does not stop the rest. With three
      // origins of which the second throws, the first and third are still revoked, one error is
      // logged and the toast reports the failure.
      try {
        PermissionController.revokeAllPermissions(origin);
      } catch (error) {
        severity = 'danger';
        AppLogger.error(error, 'The permissions of a site could not be revoked');
      }
    }
    toast({
      title: strings(severity === 'success' ? 'app_settings.clear_privacy_done' : 'app_settings.change_failed'),
      severity,
    });
  }

  const ask = () =>
    show((close) => (
      <Dialog
        title={strings('app_settings.clear_privacy_question')}
        description={strings('app_settings.clear_privacy_warning')}
        onDismiss={close}
        testID={ClearPrivacyModalSelectorsIDs.CONTAINER}
      >
        <View style={tw('gap-3')}>
          <Button
            isFullWidth
            isDanger
            onPress={() => {
              // clear runs synchronously and shows its own toast, so the dialog is told to close
              // before the work begins.
              close();
              clear();
            }}
          >
            {strings('app_settings.clear')}
          </Button>
          <Button isFullWidth variant="secondary" onPress={close}>
            {strings('app_settings.reset_account_cancel_button')}
          </Button>
        </View>
      </Dialog>
    ));

  return (
    <Setting
      testID={ids.CLEAR_PRIVACY_SECTION}
      title={strings('app_settings.clear_privacy_title')}
      description={strings('app_settings.clear_privacy_desc')}
    >
      <Button isFullWidth variant="secondary" size="md" onPress={ask} testID={ids.CLEAR_PRIVACY_DATA_BUTTON}>
        {strings('app_settings.clear_privacy_title')}
      </Button>
    </Setting>
  );
}
