import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { EthScope } from '@nembra/primitives';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { signInWithAccount } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { AccountSelector } from '~/screens/Accounts';
import {
  selectInternalAccountByAccountGroupAndScope,
  selectSelectedAccountGroup,
} from '~/selectors/accountTreeController';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { OnboardingStep } from '../steps/OnboardingStep';
import { useStepWork } from './useStepWork';

/** Signs in with an account of the wallet, whose tokens the card then spends. */
export function ImmersveSignIn() {
  const { goBack } = useOnboardingNavigation();
  const { run, isBusy, error } = useStepWork();
  const selected = useSelector(selectSelectedAccountGroup);
  const findAccount = useSelector(selectInternalAccountByAccountGroupAndScope);
  const [group, setGroup] = useState<AccountGroupObject>();
  const account = findAccount(EthScope.Mainnet, (group ?? selected)?.id);
  const submit = () =>
    run(async () => {
      const country = EngineHolder.context.CardController.state.selectedCountry ?? '';
      if (account) await signInWithAccount({ country, address: account.address });
    });
  return (
    <OnboardingStep
      onBack={goBack}
      title={strings('card.card_onboarding.immersve.account_title')}
      description={strings('card.card_onboarding.immersve.account_description')}
      error={error}
      action={{ onPress: () => void submit(), isDisabled: !account, isLoading: isBusy }}
    >
      <AccountSelector
        label={strings('card.card_onboarding.immersve.account')}
        selectedAccountGroup={group ?? selected}
        onSelectAccount={setGroup}
        chainId={EthScope.Mainnet}
      />
    </OnboardingStep>
  );
}
