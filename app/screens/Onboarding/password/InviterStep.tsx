/*
 * Asks who invited the user and submits either that address or an empty string. The text and the
 * policy come from the parent, which also does the work behind onSubmit. Continue needs a valid
 * address, while the skip button depends on whether the policy requires an invitation.
 */
import { ButtonVariant, Screen } from '@nembra/design-system';
import { isValidVornReferralAddress } from '@nembra/vorn-protocol';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { explainVorn, InviterField, type InviterPolicyResult } from '~/components/UI/VornRegistration';
import { strings } from '~/locales/i18n';
import { SetupProgress } from '../SetupProgress';
import { ChoosePasswordSelectorsIDs as IDs } from '../testIds';

type InviterStepProps = {
  inviter: string;
  onInviterChange: (inviter: string) => void;
  /**
   * Until data arrives, the skip button is visible but disabled. It disappears if an invitation
   * turns out to be required, and becomes usable if the request ends without data.
   */
  policyResult: InviterPolicyResult;
  /**
   * Locks the field, the skip button and the way back. Continue then shows its loading state
   * instead of the disabled one, even if the typed address is not valid.
   */
  isSubmitting: boolean;
  /** Called with an empty string for no inviter. */
  onSubmit: (inviter: string) => void;
  onBack: () => void;
  isSocial?: boolean;
};

export function InviterStep({
  inviter,
  onInviterChange,
  policyResult,
  isSubmitting,
  onSubmit,
  onBack,
  isSocial,
}: InviterStepProps) {
  return (
    <Screen
      testID={IDs.CONTAINER_ID}
      onBack={onBack}
      backButtonProps={{ testID: IDs.BACK_BUTTON_ID, isDisabled: isSubmitting }}
      headerEndAccessory={<SetupProgress step="inviter" isSocial={isSocial} />}
      footer={
        <>
          <NoticeAction
            label={strings('choose_password.continue')}
            isDisabled={!isValidVornReferralAddress(inviter) && !isSubmitting}
            isLoading={isSubmitting}
            onPress={() => onSubmit(inviter)}
            testID={IDs.INVITER_SUBMIT_BUTTON_ID}
          />
          {policyResult.data?.isInvitationRequired ? null : (
            <NoticeAction
              label={strings('choose_password.skip_inviter')}
              variant={ButtonVariant.Secondary}
              isDisabled={isSubmitting || policyResult.isPending}
              onPress={() => onSubmit('')}
              testID={IDs.INVITER_SKIP_BUTTON_ID}
            />
          )}
        </>
      }
    >
      <PageTitle title={strings('vorn_registration.title')} description={explainVorn(policyResult.data)} />
      <InviterField value={inviter} onChange={onInviterChange} policyResult={policyResult} isDisabled={isSubmitting} />
    </Screen>
  );
}
