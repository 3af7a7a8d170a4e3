/*
 * Checks the written copy by asking for missing words, and completes the backup when they are
 * right. The phrase arrives through the key in the route params; without a phrase, the screen goes
 * back. The whole state of the check is one immutable `WordCheck` held in `WordConfirmation`: the
 * grid and the choices both read it and replace it through `onChange`. Confirming only opens a
 * result sheet, and the sheet's callbacks then either finish the backup or start a new check.
 */
import { Box, Screen, useIsTextEnlarged, useIsWindowShort } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useDispatch } from 'react-redux';
import { seedphraseBackedUp } from '~/actions/user';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { AccountType, ONBOARDING_SUCCESS_FLOW } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { SPACE_CHAR } from '~/util/mnemonic';
import { useParams } from '~/util/navigation/navUtils';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';
import { useHandedOverSecret } from '~/util/secretHandover';
import { TraceName } from '~/util/trace';
import { finishSetup, resetToSuccess } from '../finishSetup';
import { SetupProgress } from '../SetupProgress';
import { ManualBackUpStepsSelectorsIDs as IDs } from '../testIds';
import { endJourney } from '../tracking/journey';
import { trackOnboardingStep } from '../tracking/trackOnboarding';
import type { BackupParams } from './types';
import { WhileUnlocked } from './WhileUnlocked';
import { WordCheckGrid, WordChoices } from './WordCheckGrid';
import { createWordCheck, getTargetGap, isSolved } from './wordCheck';

/** Lets the user fill in some missing words, to check the written copy. */
export function ManualBackupStep2() {
  return (
    <WhileUnlocked>
      <HandedOverPhrase />
    </WhileUnlocked>
  );
}

function HandedOverPhrase() {
  const navigation = useNavigation<NavigationReference>();
  const phrase = useHandedOverSecret(useParams<BackupParams>().seedPhraseKey);
  useEffect(() => {
    // Navigating is a side effect, so it waits for the effect; until then the component renders
    // nothing.
    if (phrase === undefined) navigation.goBack();
  }, [phrase, navigation]);
  return phrase === undefined ? null : <WordConfirmation words={phrase.split(SPACE_CHAR)} />;
}

function WordConfirmation({ words }: { words: string[] }) {
  const navigation = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const { backupFlow, settingsBackup } = useParams<BackupParams>();
  // The gaps are drawn at random, so the initializer form limits this to the first render. `words`
  // is a new array whenever the parent renders, but that does not restart a check in progress.
  const [check, setCheck] = useState(() => createWordCheck(words));
  const isLater = backupFlow || settingsBackup;
  // On a short window the words to choose from would be below the edge, where users would not find them.
  const isWindowShort = useIsWindowShort();
  const isEnlarged = useIsTextEnlarged();
  // Any one of the three conditions moves the choices into the footer. A phrase of 24 words does
  // so even in a tall window with normal text, whereas one of 12 leaves it to the other two.
  const isLongerThanWindow = isWindowShort || isEnlarged || words.length > 12;

  function finish(): void {
    const { REMINDER_BACKUP, SETTINGS_BACKUP, BACKED_UP_SRP } = ONBOARDING_SUCCESS_FLOW;
    dispatch(seedphraseBackedUp());
    if (isLater) {
      // If both flags are set, `backupFlow` wins.
      resetToSuccess(navigation, backupFlow ? REMINDER_BACKUP : SETTINGS_BACKUP);
    } else {
      // Only a first backup ends the journey and goes through `finishSetup`, which may ask about
      // analytics first. A later backup goes straight to the success screen.
      endJourney(TraceName.OnboardingNewSrpCreateWallet);
      finishSetup(navigation, BACKED_UP_SRP, AccountType.Nembra);
    }
    trackOnboardingStep(KestlyticsEvents.WALLET_SECURITY_PHRASE_CONFIRMED);
  }

  // The button is enabled only when `getTargetGap` finds no empty gap, so the check is complete
  // here, though perhaps wrong.
  function confirm(): void {
    const type = isSolved(check) ? 'success' : 'error';
    if (type === 'success') trackOnboardingStep(KestlyticsEvents.WALLET_SECURITY_COMPLETED);
    // After a mistake, other words are asked for: the same three could be guessed by trial.
    const goOn = type === 'success' ? finish : () => setCheck(createWordCheck(words));
    // `goOn` serves both the button and the closing of the sheet, so that dismissing it does not
    // leave a solved check unfinished or a failed one in place.
    navigateToSuccessErrorSheet(navigation, {
      type,
      title: strings(`manual_backup_step_2.${type}-title`),
      description: strings(`manual_backup_step_2.${type}-description`),
      primaryButtonLabel: strings(`manual_backup_step_2.${type}-button`),
      closeOnPrimaryButtonPress: true,
      onPrimaryButtonPress: goOn,
      onClose: goOn,
    });
  }

  return (
    <Screen
      testID={IDs.STEP_2_CONTAINER}
      onBack={navigation.goBack}
      backButtonProps={{ testID: IDs.BACK_BUTTON }}
      headerEndAccessory={isLater ? null : <SetupProgress step="confirmation" />}
      footer={
        <>
          {isLongerThanWindow ? <WordChoices check={check} onChange={setCheck} /> : null}
          <NoticeAction
            label={strings('manual_backup_step_2.confirm')}
            isDisabled={getTargetGap(check) !== undefined}
            onPress={confirm}
            testID={IDs.DONE_BUTTON}
          />
        </>
      }
    >
      <PageTitle
        title={strings('manual_backup_step_2.title')}
        description={strings('manual_backup_step_2.description')}
      />
      <Box gap={8}>
        <WordCheckGrid check={check} onChange={setCheck} />
        {isLongerThanWindow ? null : <WordChoices check={check} onChange={setCheck} />}
      </Box>
    </Screen>
  );
}
