/*
 * Draws one switch for each entry of a fixed table of syncable features, below a heading. Each row
 * reads its own flag through the entry's selector, combines it with the main backup switch and the
 * shared loading flag, and sends a change back under the entry's id. The modal in a row reports
 * errors only.
 */
import { useTailwind } from '@nembra/design-system';
import { BACKUPANDSYNC_FEATURES, type BackupAndSyncFeature } from '@nembra/profile-sync-controller';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useBackupAndSync, useBackupAndSyncToggle } from '~/components/UI/BackupAndSync';
import { strings, type TextKey } from '~/locales/i18n';
import {
  selectIsAccountSyncingEnabled,
  selectIsBackupAndSyncUpdateLoading,
  selectIsContactSyncingEnabled,
} from '~/selectors/identity';
import type { RootState } from '~/store/types';
import { SecurityOptionToggle, Setting } from '../controls/Setting';
import { BACKUP_AND_SYNC_FEATURES_TOGGLES_TEST_IDS as ids } from '../testIds';
import { SwitchLoadingModal } from './SwitchLoadingModal';

type Feature = {
  id: BackupAndSyncFeature;
  title: TextKey;
  description: TextKey;
  select: (state: RootState) => boolean;
  testID: string;
};

/**
 * One entry makes one row, in this order. The id is both the React key and the argument of the
 * change, so it must be unique.
 */
const FEATURES: readonly Feature[] = [
  {
    id: BACKUPANDSYNC_FEATURES.accountSyncing,
    title: 'backupAndSync.accounts',
    description: 'backupAndSync.accounts_description',
    select: selectIsAccountSyncingEnabled,
    testID: ids.TOGGLE_ACCOUNT_SYNCING,
  },
  {
    id: BACKUPANDSYNC_FEATURES.contactSyncing,
    title: 'backupAndSync.contacts',
    description: 'backupAndSync.contacts_description',
    select: selectIsContactSyncingEnabled,
    testID: ids.TOGGLE_CONTACT_SYNCING,
  },
];

export function BackupAndSyncFeaturesToggles() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-6')}>
      <Setting
        title={strings('backupAndSync.manageWhatYouSync.title')}
        description={strings('backupAndSync.manageWhatYouSync.description')}
      />
      {FEATURES.map((feature) => (
        <FeatureToggle key={feature.id} {...feature} />
      ))}
    </View>
  );
}

function FeatureToggle({ id, title, description, select, testID }: Feature) {
  const { isOn: isMainOn } = useBackupAndSyncToggle();
  const { error, setIsBackupAndSyncFeatureEnabled } = useBackupAndSync();
  // One flag serves all rows, so an update in progress locks each of them, not just the one
  // pressed.
  const isLoading = useSelector(selectIsBackupAndSyncUpdateLoading);
  // A feature shows as on only while the main switch is on too: a stored true with the main switch
  // off is drawn as off and locked. The selector call stands before the && so that the hook runs
  // on each render; behind it, the hook order would change with isMainOn.
  return (
    <>
      <SecurityOptionToggle
        switchTestID={testID}
        title={strings(title)}
        description={strings(description)}
        value={useSelector(select) && isMainOn}
        isDisabled={!isMainOn || isLoading}
        onOptionUpdated={(isOn) => setIsBackupAndSyncFeatureEnabled(id, isOn)}
      />
      <SwitchLoadingModal loading={false} loadingText="" error={error && strings('backupAndSync.failed')} />
    </>
  );
}
