/*
 * Obtains the recovery phrase, shows it to be written down, and passes it on to the step that
 * checks the copy. `useBackupPhrase` picks the view: the password form is returned while there is
 * no phrase, and the words once there is one. The words start concealed, and continuing stays
 * disabled until they have been revealed at least once. Continuing hands the phrase over again, so
 * that the route params carry a key instead of the words. A first backup offers skipping in place
 * of a way back, while a later backup does the reverse.
 */
import { Box, ButtonVariant, Screen, TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import {
  createSeedphraseModalNavDetails,
  SeedPhraseConcealer,
  SeedPhraseDisplay,
} from '~/components/UI/RecoveryPhrase';
import { CONFIRM_PASSWORD } from '~/constants/onboarding';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { SPACE_CHAR } from '~/util/mnemonic';
import { useParams } from '~/util/navigation/navUtils';
import { handOverSecret } from '~/util/secretHandover';
import { SetupProgress } from '../SetupProgress';
import { ManualBackUpStepsSelectorsIDs as IDs } from '../testIds';
import { askToSkipBackup } from './askToSkipBackup';
import { BackupPassword } from './BackupPassword';
import type { BackupParams } from './types';
import { useBackupPhrase } from './useBackupPhrase';
import { WhileUnlocked } from './WhileUnlocked';

/** Shows the recovery phrase to write down. */
export function ManualBackupStep1() {
  return (
    <WhileUnlocked>
      <PhraseToWriteDown />
    </WhileUnlocked>
  );
}

function PhraseToWriteDown() {
  const navigation = useNavigation<NavigationReference>();
  const { seedPhraseKey, backupFlow, settingsBackup } = useParams<BackupParams>();
  const backup = useBackupPhrase(seedPhraseKey);
  // `isShown` follows the words as they are revealed and hidden. `wasShown` only ever turns true,
  // so hiding the words again does not disable the continue button.
  const [isShown, setIsShown] = useState(false);
  const [wasShown, setWasShown] = useState(false);
  const isLater = backupFlow || settingsBackup;
  const onBack = isLater ? navigation.goBack : undefined;
  const skipButton = isLater ? null : (
    <NoticeAction
      label={strings('manual_backup_step_1.remind_me_later')}
      variant={ButtonVariant.Tertiary}
      onPress={() => askToSkipBackup(navigation)}
      testID={IDs.REMIND_ME_LATER_BUTTON}
    />
  );
  // This return must stay below the hooks: the view changes from password to phrase while the
  // screen is mounted, and React needs the same hooks on each render. It also narrows `backup`, so
  // `phrase` is known to exist from here on.
  if (backup.view === CONFIRM_PASSWORD) return <BackupPassword {...backup} onBack={onBack} skipButton={skipButton} />;

  const words = backup.phrase.split(SPACE_CHAR);
  const show = () => {
    setIsShown(true);
    setWasShown(true);
  };
  const goOn = () => {
    // The words are concealed before leaving, because this screen can stay mounted beneath the
    // next one. A user who comes back finds them hidden, but can continue at once.
    setIsShown(false);
    // Both flags travel along, because the next step needs them to choose how the backup ends.
    const params: BackupParams = { seedPhraseKey: handOverSecret(backup.phrase), backupFlow, settingsBackup };
    navigation.navigate('ManualBackupStep2', params);
  };
  return (
    <Screen
      testID={IDs.STEP_1_CONTAINER}
      onBack={onBack}
      backButtonProps={{ testID: IDs.BACK_BUTTON }}
      headerEndAccessory={isLater ? null : <SetupProgress step="phrase" />}
      footer={
        <>
          <NoticeAction
            label={strings('manual_backup_step_1.continue')}
            isDisabled={!wasShown}
            onPress={goOn}
            testID={IDs.CONTINUE_BUTTON}
          />
          {skipButton}
        </>
      }
    >
      <PageTitle
        title={strings('manual_backup_step_1.title', { count: words.length })}
        description={strings('manual_backup_step_1.description')}
      />
      {isShown ? (
        <SeedPhraseDisplay words={words} wordTestID={IDs.WORD_ITEM} />
      ) : (
        <SeedPhraseConcealer onReveal={show} testID={IDs.VIEW_BUTTON} />
      )}
      <Box twClassName="mt-6 items-start">
        {isShown ? (
          <TextButton startIconName="EyeSlash" onPress={() => setIsShown(false)} testID={IDs.BLUR_BUTTON}>
            {strings('recovery_phrase.hide_words')}
          </TextButton>
        ) : (
          <TextButton
            onPress={() => navigation.navigate(...createSeedphraseModalNavDetails())}
            testID={IDs.SEEDPHRASE_LINK}
          >
            {strings('recovery_phrase.what_is')}
          </TextButton>
        )}
      </Box>
    </Screen>
  );
}
