/*
 * Creates a new wallet from a chosen password and sends the user on to the next stage of setup.
 * The password step comes first, and an inviter step follows if the distribution asks for one;
 * both end in create. That function makes the wallet, registers it with the inviter where needed,
 * and then splits: a social login goes to finishSocialSetup, while other wallets go to the backup
 * of their recovery phrase. The state of both steps is held here, so it survives moving between
 * them.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { registerNewWallet, useVornInviterPolicy } from '~/components/UI/VornRegistration';
import { getSocialAccountType, OnboardingScreenIds } from '~/constants/onboarding';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import type { AuthConnection } from '~/core/OAuthService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { getDetectedGeolocation } from '~/selectors/geolocationController';
import { useParams } from '~/util/navigation/navUtils';
import { handOverSecret } from '~/util/secretHandover';
import { isVornDistribution } from '~/util/vorn';
import type { BackupParams } from '../backup/types';
import { getDefaultMarketingOptInChecked } from '../questionnaires/marketingOptIn';
import { useOnboardingInterestQuestionnaireEligibility } from '../questionnaires/useOnboardingInterestQuestionnaireEligibility';
import { SetupProgress } from '../SetupProgress';
import { setUpWallet } from '../setUpWallet';
import { finishSocialSetup } from '../social/finishSocialSetup';
import { PROVIDERS } from '../social/providers';
import { tellOfEndedLogin } from '../social/tellOfEndedLogin';
import { tellOfUnreachableBackup } from '../social/tellOfUnreachableBackup';
import { ChoosePasswordSelectorsIDs } from '../testIds';
import { useNavigationPerformance } from '../tracking/useNavigationPerformance';
import { useSetupSteps } from '../useSetupSteps';
import { InviterStep } from './InviterStep';
import { PasswordStep } from './PasswordStep';
import { useNewPassword } from './useNewPassword';

/** The longest time that a new wallet waits for the back end. */
const POLICY_TIMEOUT_MS = 5000;

/** Creates a new wallet: first the password, then the inviter. */
export function ChoosePassword() {
  const navigation = useNavigation<NavigationReference>();
  /** The provider of a social login that the user has just completed. */
  const { provider } = useParams<{ provider?: AuthConnection }>();
  // Undefined without a social login. The code below tests this value to tell the two kinds of
  // setup apart.
  const accountType = provider && getSocialAccountType(provider, false);
  const { shouldShowQuestionnaire } = useOnboardingInterestQuestionnaireEligibility();
  const location = useSelector(getDetectedGeolocation);
  const [marketingChoice, setMarketingChoice] = useState<boolean>();
  // Until the user touches the box, the default applies and follows the location if that becomes
  // known later. A choice of false is kept, because ?? replaces only null and undefined.
  const isOptedIn = marketingChoice ?? getDefaultMarketingOptInChecked(accountType !== undefined, location);
  // isBusy locks the visible step while the work given to runOnce is running.
  const { isSecondStep, goOn, goBack, isBusy, runOnce } = useSetupSteps();
  const newPassword = useNewPassword();
  const [typedInviter, setTypedInviter] = useState('');
  const asksForInviter = isVornDistribution();
  // Loaded while the user types the password, so that the inviter step does not wait.
  const policyResult = useVornInviterPolicy({ enabled: asksForInviter, timeoutMs: POLICY_TIMEOUT_MS });
  useNavigationPerformance({ destinationScreenId: OnboardingScreenIds.CHOOSE_PASSWORD, destinationReady: true });

  // An empty inviter stands for none, as when the password step submits directly or the user
  // skips.
  const create = (inviter: string) =>
    runOnce(async () => {
      const { password } = newPassword;
      const authData = { ...newPassword.authData, oauth2Login: accountType !== undefined };
      // Passed on as a function, so that setUpWallet decides when the wallet is made and can deal
      // with its failure.
      const makeWallet = () => Authentication.newWalletAndKeychain(password, authData);
      // Handles errors that are specific to social logins. The second handler is tried only if the
      // first does not recognise the error, and without a social login the result is false.
      const onRefused = (error: unknown) =>
        accountType !== undefined &&
        (tellOfEndedLogin(navigation, error) || tellOfUnreachableBackup(navigation, error));
      // Everything below needs an existing wallet, so a failed setup ends here and the user stays
      // on the current step.
      if (!(await setUpWallet({ navigation, type: 'new', accountType, onRefused }, makeWallet))) return;

      // Not awaited, because the wallet must be usable without the back end.
      const [wallet] = Engine.context.KeyringController.state.keyrings.flatMap(({ accounts }) => accounts);
      // The keyrings are flattened in order, so [A] and [B, C] give A, B, C and the wallet is A.
      // The policy can still be undefined here if its request has not answered.
      if (asksForInviter && wallet) registerNewWallet({ wallet, inviter, policy: policyResult.data });

      // A social login skips the backup of the recovery phrase below.
      if (accountType) {
        finishSocialSetup(navigation, { isOptedIn, accountType, shouldShowQuestionnaire });
        return;
      }

      // If the phrase cannot be handed over, the backup step asks for the password.
      const seedPhraseKey = await Authentication.revealSRP(password).then(handOverSecret, () => undefined);
      // The route receives a key for the phrase and not the phrase itself, which keeps the words
      // out of the navigation state.
      const params: BackupParams = { seedPhraseKey, backupFlow: false, settingsBackup: false };
      // The landing screen is removed too, because a wallet now exists.
      navigation.reset({ routes: [{ name: 'ManualBackupStep1', params }] });
    });

  // The password step submits the form itself when no inviter is asked for; otherwise it just
  // moves on, and the wallet is made from the inviter step.
  return isSecondStep ? (
    <InviterStep
      inviter={typedInviter}
      onInviterChange={setTypedInviter}
      policyResult={policyResult}
      isSubmitting={isBusy}
      onSubmit={create}
      onBack={goBack}
      isSocial={accountType !== undefined}
    />
  ) : (
    <PasswordStep
      newPassword={newPassword}
      submitLabel={strings(asksForInviter ? 'choose_password.continue' : 'choose_password.create_wallet')}
      isSubmitting={isBusy}
      onSubmit={asksForInviter ? goOn : () => create('')}
      onBack={goBack}
      progress={<SetupProgress step="password" isSocial={accountType !== undefined} />}
      description={provider && strings('choose_password.social_description', { provider: PROVIDERS[provider].name })}
      marketing={accountType ? { isOptedIn, onChange: setMarketingChoice } : undefined}
      testIDs={ChoosePasswordSelectorsIDs}
    />
  );
}
