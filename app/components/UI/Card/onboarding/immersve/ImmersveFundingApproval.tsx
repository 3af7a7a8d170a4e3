import { CardProviderIds, getImmersveFundingToken } from '@nembra/card-controller';
import { AvatarAccount, ChoiceRow, Text, TextColor, useTailwind } from '@nembra/design-system';
import { fromTokenMinimalUnitString, type Hex, isSameAddress, renderShortAddress } from '@nembra/primitives';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TextField } from '~/components/UI/FormSteps';
import { TokenAvatar } from '~/components/UI/Tokens';
import { approveImmersveFunding, UserCancelledError } from '~/core/Card';
import { locale, strings } from '~/locales/i18n';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { selectAccountGroupWithInternalAccounts } from '~/selectors/accountTreeController';
import { selectCardAccountAddress } from '~/selectors/cardController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { withDecimalMark } from '~/util/amounts';
import { CardActions } from '~/util/card';
import { sanitizeCustomLimit } from '../../limit/sanitizeCustomLimit';
import { trackCardButton } from '../../util/trackCardButton';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { OnboardingStep } from '../steps/OnboardingStep';
import { CardOnboardingSelectors, ImmersveFundingApprovalSelectors as ids } from '../testIds';
import type { StepProps } from './ImmersveOnboarding';
import { useStepWork } from './useStepWork';

const NETWORK = 'base-mainnet';
const { address, chainId, symbol, name, decimals } = getImmersveFundingToken(NETWORK);

type FundingApprovalProps = {
  /** The issuer's proposal, if this is part of an application. */
  action?: StepProps<'funding'>['action'];
  /** Called once the approval is on chain. */
  goOn(): Promise<void>;
};

/** Asks how much the card may spend, and approves exactly that for the issuer. */
export function ImmersveFundingApproval({ action, goOn }: FundingApprovalProps) {
  const tw = useTailwind();
  const { goBack } = useOnboardingNavigation();
  const { run, isBusy, error, setError } = useStepWork();
  const [amount, setAmount] = useState('');
  const [isApproved, setIsApproved] = useState(false);
  const owner = useSelector(selectCardAccountAddress);
  const group = useSelector(selectAccountGroupWithInternalAccounts).find(({ accounts }) =>
    accounts.some((one) => owner && isSameAddress(one.address, owner)),
  );
  const avatarVariant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));

  const least = readLeast(action?.write);

  const approve = () =>
    run(async () => {
      if (!owner) return;
      const request = { write: action?.write, network: NETWORK, owner: owner as Hex, amount };
      try {
        if (!isApproved) await approveImmersveFunding(request);
      } catch (failure) {
        // The user has cancelled and needs no message.
        if (failure instanceof UserCancelledError) return;
        throw failure;
      }
      setIsApproved(true);
      await goOn();
      // If this step is still shown after that, the approved amount was too low.
      setIsApproved(false);
    });
  const submit = () => {
    const problem = isApproved ? undefined : findProblem(amount, least);
    if (problem) return setError(problem);
    if (error) {
      const nextAction = isApproved ? 'active' : 'funding';
      trackCardButton(CardProviderIds.Immersve, {
        action: CardActions.FUNDING_APPROVAL_RETRY,
        next_action: nextAction,
      });
    }
    void approve();
  };

  return (
    <OnboardingStep
      onBack={goBack}
      barTitle={action ? undefined : strings('card.card_spending_limit.limit_label')}
      title={strings('card.card_onboarding.immersve.funding_title')}
      description={strings('card.card_onboarding.immersve.funding_description')}
      error={error}
      action={{
        label: error ? strings('card.card_onboarding.retry') : undefined,
        onPress: submit,
        isDisabled: !owner || amount === '',
        isLoading: isBusy,
      }}
    >
      <View>
        {owner ? (
          <ChoiceRow
            testID={ids.ACCOUNT_ROW}
            avatar={
              <View style={tw('w-10 items-center')}>
                <AvatarAccount address={owner} size="lg" variant={avatarVariant} />
              </View>
            }
            label={strings('card.card_onboarding.immersve.account')}
            value={group?.metadata.name ?? renderShortAddress(owner)}
          />
        ) : null}
        <ChoiceRow
          testID={ids.TOKEN_ROW}
          avatar={<TokenAvatar address={address} chainId={chainId} name={name} />}
          label={strings('card.card_onboarding.immersve.token_label')}
          value={strings('card.card_onboarding.immersve.token', { symbol })}
        />
      </View>
      <TextField
        testID={CardOnboardingSelectors.LIMIT_INPUT}
        label={strings('card.card_onboarding.immersve.limit')}
        value={withDecimalMark(locale, amount)}
        onChangeText={(text) => {
          setError(undefined);
          setAmount(sanitizeCustomLimit(text));
        }}
        isDisabled={isApproved}
        inputMode="decimal"
        endAccessory={<Text color={TextColor.TextAlternative}>{symbol}</Text>}
      />
    </OnboardingStep>
  );
}

/** Returns the minimum that the issuer requires before it creates a card, in whole tokens. */
function readLeast(write: Readonly<Record<string, unknown>> | undefined): string {
  const value = Array.isArray(write?.args) ? write.args[1] : undefined;
  return /^\d{1,30}$/.test(String(value)) ? fromTokenMinimalUnitString(String(value), decimals) : '0';
}

function findProblem(amount: string, least: string): string | undefined {
  const [, fraction = ''] = amount.split('.');
  if (!/\d/.test(amount) || fraction.length > decimals) return strings('card.card_onboarding.immersve.limit_invalid');
  return Number(amount) < Number(least)
    ? strings('card.card_onboarding.immersve.limit_too_low', { amount: withDecimalMark(locale, least), symbol })
    : undefined;
}
