import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useDispatch } from 'react-redux';
import { seedphraseBackedUp } from '~/actions/user';
import { toPhraseText } from '~/components/UI/RecoveryPhrase';
import { AccountType, ONBOARDING_SUCCESS_FLOW, OnboardingScreenIds } from '~/constants/onboarding';
import { Authentication } from '~/core/Authentication';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { TraceName } from '~/util/trace';
import { finishSetup } from '../finishSetup';
import { PasswordStep } from '../password/PasswordStep';
import { useNewPassword } from '../password/useNewPassword';
import { setUpWallet } from '../setUpWallet';
import { ImportPasswordStepIDs } from '../testIds';
import { endJourney } from '../tracking/journey';
import { useNavigationPerformance } from '../tracking/useNavigationPerformance';
import { useSetupSteps } from '../useSetupSteps';
import { PhraseStep } from './PhraseStep';

/** Brings a wallet back: its recovery phrase, then a password for this phone. */
export function ImportFromSecretRecoveryPhrase() {
  const navigation = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const { isSecondStep, goOn, goBack, isBusy, runOnce } = useSetupSteps();
  const newPassword = useNewPassword();
  const [words, setWords] = useState(['']);
  useNavigationPerformance({ destinationScreenId: OnboardingScreenIds.IMPORT_SRP, destinationReady: true });

  const restore = () =>
    runOnce(async () => {
      const { password, authData } = newPassword;
      const makeWallet = () => Authentication.newWalletAndRestore(password, authData, toPhraseText(words), true);
      if (!(await setUpWallet({ navigation, type: 'import' }, makeWallet))) return;
      dispatch(seedphraseBackedUp());
      endJourney(TraceName.OnboardingExistingSrpImport);
      finishSetup(navigation, ONBOARDING_SUCCESS_FLOW.IMPORT_FROM_SEED_PHRASE, AccountType.Imported);
    });

  return isSecondStep ? (
    <PasswordStep
      newPassword={newPassword}
      submitLabel={strings('import_from_seed.import_button')}
      isSubmitting={isBusy}
      onSubmit={restore}
      onBack={goBack}
      testIDs={ImportPasswordStepIDs}
    />
  ) : (
    <PhraseStep words={words} onWordsChange={setWords} onContinue={goOn} onBack={goBack} />
  );
}
