import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { registerNewWallet, useVornInviterPolicy } from '~/components/UI/VornRegistration';
import { OnboardingScreenIds } from '~/constants/onboarding';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { handOverSecret } from '~/util/secretHandover';
import { isVornDistribution } from '~/util/vorn';
import type { BackupParams } from '../backup/types';
import { SetupProgress } from '../SetupProgress';
import { setUpWallet } from '../setUpWallet';
import { ChoosePasswordSelectorsIDs } from '../testIds';
import { useNavigationPerformance } from '../tracking/useNavigationPerformance';
import { useSetupSteps } from '../useSetupSteps';
import { InviterStep } from './InviterStep';
import { PasswordStep } from './PasswordStep';
import { useNewPassword } from './useNewPassword';

/** A new wallet waits no longer than this for the back end. */
const POLICY_TIMEOUT_MS = 5000;

/** Makes a new wallet: its password, then its inviter. */
export function ChoosePassword() {
  const navigation = useNavigation<NavigationReference>();
  const { isSecondStep, goOn, goBack, isBusy, runOnce } = useSetupSteps();
  const newPassword = useNewPassword();
  const [typedInviter, setTypedInviter] = useState('');
  const asksForInviter = isVornDistribution();
  // Read while the password is typed, so that the inviter step does not wait.
  const policyResult = useVornInviterPolicy({ enabled: asksForInviter, timeoutMs: POLICY_TIMEOUT_MS });
  useNavigationPerformance({ destinationScreenId: OnboardingScreenIds.CHOOSE_PASSWORD, destinationReady: true });

  const create = (inviter: string) =>
    runOnce(async () => {
      const { password, authData } = newPassword;
      const makeWallet = () => Authentication.newWalletAndKeychain(password, authData);
      if (!(await setUpWallet({ navigation, type: 'new' }, makeWallet))) return;

      // Not waited for: the back end has no say in when the wallet can be used.
      const [wallet] = Engine.context.KeyringController.state.keyrings.flatMap(({ accounts }) => accounts);
      if (asksForInviter && wallet) registerNewWallet({ wallet, inviter, policy: policyResult.data });

      // Without the phrase, the backup step asks for the password.
      const seedPhraseKey = await Authentication.revealSRP(password).then(handOverSecret, () => undefined);
      const params: BackupParams = { seedPhraseKey, backupFlow: false, settingsBackup: false };
      // The landing screen goes too: there is a wallet now.
      navigation.reset({ routes: [{ name: 'ManualBackupStep1', params }] });
    });

  return isSecondStep ? (
    <InviterStep
      inviter={typedInviter}
      onInviterChange={setTypedInviter}
      policyResult={policyResult}
      isSubmitting={isBusy}
      onSubmit={create}
      onBack={goBack}
    />
  ) : (
    <PasswordStep
      newPassword={newPassword}
      submitLabel={strings(asksForInviter ? 'choose_password.continue' : 'choose_password.create_wallet')}
      isSubmitting={isBusy}
      onSubmit={asksForInviter ? goOn : () => create('')}
      onBack={goBack}
      progress={<SetupProgress step="password" />}
      testIDs={ChoosePasswordSelectorsIDs}
    />
  );
}
