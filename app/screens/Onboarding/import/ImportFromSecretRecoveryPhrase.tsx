/*
 * Takes the user through a phrase step and a password step, then restores the wallet and finishes
 * the setup. The words and the password are held here rather than in the steps, so they survive
 * moving back and forth. With `qrSyncImport`, the phrase comes from the sync controller instead of
 * the typed words, and two effects tie the screen to that session: one ends it when the user
 * leaves early, the other leaves when the session fails.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { seedphraseBackedUp } from '~/actions/user';
import { showExtensionCancelledErrorSheet } from '~/components/UI/AddDevice';
import { toPhraseText } from '~/components/UI/RecoveryPhrase';
import { AccountType, ONBOARDING_SUCCESS_FLOW, OnboardingScreenIds } from '~/constants/onboarding';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { selectQrSyncControllerState } from '~/selectors/qrSyncController';
import { useParams } from '~/util/navigation/navUtils';
import { TraceName } from '~/util/trace';
import { finishSetup } from '../finishSetup';
import { PasswordStep } from '../password/PasswordStep';
import { useNewPassword } from '../password/useNewPassword';
import { hasVault, setUpWallet } from '../setUpWallet';
import { ImportPasswordStepIDs } from '../testIds';
import { endJourney } from '../tracking/journey';
import { useNavigationPerformance } from '../tracking/useNavigationPerformance';
import { useSetupSteps } from '../useSetupSteps';
import { PhraseStep } from './PhraseStep';

type Params = NonNullable<RouteParams[typeof RouteNames.ONBOARDING.IMPORT_FROM_SECRET_RECOVERY_PHRASE]>;

/** Restores a wallet from its recovery phrase, with a new password for this phone. */
export function ImportFromSecretRecoveryPhrase() {
  const navigation = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const { initialStep, qrSyncImport = false } = useParams<Params>();
  const { isSecondStep, goOn, goBack, isBusy, runOnce } = useSetupSteps({ initialStep });
  const newPassword = useNewPassword();
  const [words, setWords] = useState(['']);
  useNavigationPerformance({ destinationScreenId: OnboardingScreenIds.IMPORT_SRP, destinationReady: true });

  // If the user leaves before the wallet exists, end the session with the other device and discard what it sent.
  useEffect(() => {
    if (!qrSyncImport) return undefined;
    // `hasVault` is asked at cleanup, not when the effect starts, so a wallet restored in the
    // meantime keeps this from sending a cancellation.
    return () => {
      if (!hasVault()) void Engine.context.QrSyncController.notifyPeerAndEndSession('sync-cancel');
    };
  }, [qrSyncImport]);

  // If the other device cancels, there is no phrase left to protect with a password.
  const { phase, error } = useSelector(selectQrSyncControllerState);
  // A failure is ignored while a restore is running and once a vault exists. If the restore ends
  // without a vault, the next render takes the failure into account.
  const isCalledOff = qrSyncImport && !isBusy && phase === 'failed' && !hasVault();
  useEffect(() => {
    if (!isCalledOff) return;
    // Going back comes first, because otherwise it would close the sheet that is opened next.
    navigation.goBack();
    // Only a cancellation by the other device passes its own message on; other failures leave it
    // out.
    showExtensionCancelledErrorSheet(navigation, {
      ...(error?.code === 'PEER_CANCELLED' && { errorMessage: error.message }),
    });
  }, [isCalledOff, error, navigation]);

  // `runOnce` sets `isBusy`, which also holds back the reaction to a failed session above.
  const restore = () =>
    runOnce(async () => {
      const { password, authData } = newPassword;
      // The phrase is read only on submission, so it is the controller's or the user's latest.
      const phrase = qrSyncImport ? Engine.context.QrSyncController.getPrimaryMnemonic() : toPhraseText(words);
      const makeWallet = () => Authentication.newWalletAndRestore(password, authData, phrase ?? '', true, qrSyncImport);
      // Without a success, nothing below may run: the phrase would be marked as backed up and the
      // setup finished with no wallet behind it.
      if (!(await setUpWallet({ navigation, type: 'import' }, makeWallet))) return;
      // A phrase from another device may never have been written down.
      if (!qrSyncImport) dispatch(seedphraseBackedUp());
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
