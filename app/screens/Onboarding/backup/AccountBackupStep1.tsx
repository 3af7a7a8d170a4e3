/*
 * Opens a later backup: it lists what the user needs, offers an explanation of recovery phrases in
 * a sheet, and leads on to the safety rules. It also settles the route parameters that the
 * following steps receive.
 */
import { Screen, TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { createSeedphraseModalNavDetails, FactList } from '~/components/UI/RecoveryPhrase';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useParams } from '~/util/navigation/navUtils';
import { ManualBackUpStepsSelectorsIDs as IDs } from '../testIds';
import type { BackupParams } from './types';

const NEEDS = [
  { icon: 'Edit', text: 'protect_your_wallet.need_paper' },
  { icon: 'EyeSlash', text: 'protect_your_wallet.need_privacy' },
  { icon: 'Clock', text: 'protect_your_wallet.need_time' },
] as const;

/** The first step of a later backup: explains why it matters and what is needed. */
export function AccountBackupStep1() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  // The default covers a start without this parameter, which then counts as a backup that didn't
  // begin in the settings.
  const { settingsBackup = false } = useParams<BackupParams>();
  // Exactly one of the two flags is true: from the settings menu they are `true` and `false`,
  // otherwise `false` and `true`. Both go along to the next step.
  const params: BackupParams = { settingsBackup, backupFlow: !settingsBackup };
  return (
    <Screen
      testID={IDs.PROTECT_CONTAINER}
      onBack={goBack}
      footer={
        <NoticeAction
          label={strings('protect_your_wallet.start')}
          onPress={() => navigate('AccountBackupStep1B', params)}
          testID={IDs.START_BUTTON}
        />
      }
    >
      <PageTitle
        title={strings('protect_your_wallet.title')}
        description={strings('protect_your_wallet.description')}
      />
      <FactList facts={NEEDS} />
      <TextButton
        twClassName="mt-6 self-start"
        onPress={() => navigate(...createSeedphraseModalNavDetails())}
        testID={IDs.SEEDPHRASE_LINK}
      >
        {strings('recovery_phrase.what_is')}
      </TextButton>
    </Screen>
  );
}
