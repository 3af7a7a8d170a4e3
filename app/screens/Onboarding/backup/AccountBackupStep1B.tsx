/*
 * Shows the three rules for keeping the words before the user can go on to them. It reads the
 * route parameters only to hand them to the next step, so the origin of the backup isn't lost on
 * the way.
 */
import { Screen } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { FactList } from '~/components/UI/RecoveryPhrase';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useParams } from '~/util/navigation/navUtils';
import { ManualBackUpStepsSelectorsIDs as IDs } from '../testIds';
import type { BackupParams } from './types';

/**
 * `as const` keeps the icon names and text keys as literal types, so they aren't widened to plain
 * strings.
 */
const RULES = [
  { icon: 'Lock', text: 'protect_your_wallet.keep_place' },
  { icon: 'Mobile', text: 'protect_your_wallet.keep_offline' },
  { icon: 'SecurityCross', text: 'protect_your_wallet.keep_secret' },
] as const;

/** Explains how to keep the words safe before they are shown. */
export function AccountBackupStep1B() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  // Passed on unchanged; dropping them would leave the next step without `settingsBackup` and
  // `backupFlow`.
  const params = useParams<BackupParams>();
  return (
    <Screen
      onBack={goBack}
      footer={
        <NoticeAction
          label={strings('protect_your_wallet.show_words')}
          onPress={() => navigate('ManualBackupStep1', params)}
          testID={IDs.SHOW_WORDS_BUTTON}
        />
      }
    >
      <PageTitle
        title={strings('protect_your_wallet.keep_title')}
        description={strings('protect_your_wallet.keep_description')}
      />
      <FactList facts={RULES} />
    </Screen>
  );
}
