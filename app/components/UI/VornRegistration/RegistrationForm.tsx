import { ButtonVariant, Screen } from '@nembra/design-system';
import { isValidVornReferralAddress } from '@nembra/vorn-protocol';
import { skipToken, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { strings, type TextKey } from '~/locales/i18n';
import { isHardwareAccount } from '~/util/address';
import { recogniseVornWallet, signVornMessage } from '~/util/vorn';
import { explainVorn } from './explainVorn';
import { InviterField } from './InviterField';
import { RegistrationCheck } from './RegistrationCheck';
import { VornRegistrationSelectorsIDs as IDs } from './testIds';
import { useVornInviterPolicy } from './useVornInviterPolicy';
import type { VornWalletRegistration } from './VornWalletRegistrationProvider';

type RegistrationFormProps = Pick<VornWalletRegistration, 'submit'> & {
  wallet: string;
  isSubmitting: boolean;
  onBack?: () => void;
};

/** Asks for the inviter, unless the back end already knows the wallet. */
export function RegistrationForm({ wallet, isSubmitting, submit, onBack }: RegistrationFormProps) {
  const [inviter, setInviter] = useState('');
  const [errorKey, setErrorKey] = useState<TextKey>();
  const policyResult = useVornInviterPolicy();
  const policy = policyResult.data;
  // Check for an existing registration only with rules that were just read: under outdated ones, the check itself could
  // register the wallet for good. It needs a signature, so skip it for hardware accounts: the device would ask for one
  // that the user did not request.
  const mayAsk = policy && policyResult.isFetchedAfterMount && policyResult.isSuccess && !isHardwareAccount(wallet);
  const recognition = useQuery({
    queryKey: ['vorn', 'recognition', wallet],
    queryFn: mayAsk ? () => recogniseVornWallet({ wallet, policy, signMessage: signVornMessage }) : skipToken,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
    // Do not retry after an error: the user may be typing an inviter, and a sign-in without one must not interfere.
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
  const isChecking = !policyResult.isFetchedAfterMount || recognition.isLoading || recognition.data === true;
  if (isChecking && !isSubmitting) return <RegistrationCheck onBack={onBack} />;

  const register = async (address: string) => {
    setErrorKey(undefined);
    setErrorKey(await submit(address));
  };
  return (
    <Screen
      testID={IDs.FORM}
      onBack={onBack}
      footer={
        <>
          <NoticeAction
            label={strings('vorn_registration.register')}
            isDisabled={!isValidVornReferralAddress(inviter)}
            isLoading={isSubmitting}
            onPress={() => register(inviter)}
            testID={IDs.SUBMIT_BUTTON}
          />
          {policy?.isInvitationRequired === false ? (
            <NoticeAction
              label={strings('vorn_registration.without_inviter')}
              variant={ButtonVariant.Secondary}
              isDisabled={isSubmitting}
              onPress={() => register('')}
              testID={IDs.WITHOUT_INVITER_BUTTON}
            />
          ) : null}
        </>
      }
    >
      <PageTitle title={strings('vorn_registration.title')} description={explainVorn(policy)} />
      <InviterField
        value={inviter}
        onChange={(text) => {
          setInviter(text);
          setErrorKey(undefined);
        }}
        errorKey={errorKey}
        policyResult={policyResult}
        isDisabled={isSubmitting}
      />
    </Screen>
  );
}
