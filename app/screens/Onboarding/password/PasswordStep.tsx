/*
 * Shows the form in which a password is chosen, confirmed and acknowledged. The values and the
 * checks derived from them come from the caller through newPassword, and each input reports its
 * own field through change. What is kept here concerns the confirmation field alone: a reference
 * for moving the focus and whether it is being edited. The submit button is enabled by isComplete,
 * and the work behind it belongs to the caller.
 */
import {
  Box,
  HelpText,
  HelpTextSeverity,
  Icon,
  IconColor,
  IconSize,
  Label,
  Screen,
  Switch,
  TextButton,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { type ReactNode, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { PasswordInput } from '~/components/UI/PasswordInput';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import { openHelpLink } from '~/util/openHelpLink';
import { Acknowledgement } from '../Acknowledgement';
import type { PasswordStepIDs } from '../testIds';
import { PasswordStrength } from './PasswordStrength';
import { TermsOfUseLink } from './TermsOfUseLink';
import type { NewPassword } from './useNewPassword';

type PasswordStepProps = {
  /**
   * Owned by the caller, because this component is unmounted when ChoosePassword shows the inviter
   * step. Values held here would be lost on the way back.
   */
  newPassword: NewPassword;
  submitLabel: string;
  /**
   * Blocks the inputs, the boxes and the way back, so that the password cannot change while a
   * wallet is being made from it. The link to the help page stays usable.
   */
  isSubmitting: boolean;
  /**
   * Called without arguments: the caller reads the password from its own newPassword.
   */
  onSubmit: () => void;
  onBack: () => void;
  /**
   * Placed in the header. Callers without a progress display leave it out.
   */
  progress?: ReactNode;
  /** Replaces the default title. */
  title?: string;
  /**
   * Undefined selects the default text. ChoosePassword relies on this when there is no social
   * provider.
   */
  description?: string;
  /** False for users who already have a wallet, and have seen the terms. */
  offersTerms?: boolean;
  /** Asks for consent to marketing messages. */
  marketing?: { isOptedIn: boolean; onChange: (isOptedIn: boolean) => void };
  /**
   * Supplied by the caller, so that each screen using this step keeps its own identifiers.
   */
  testIDs: PasswordStepIDs;
};

/** The step for choosing the wallet's password, for new and imported wallets. */
export function PasswordStep(props: PasswordStepProps) {
  const { newPassword, submitLabel, isSubmitting, onSubmit, onBack, progress, marketing, testIDs: IDs } = props;
  // These defaults replace undefined only, so an empty string would be shown as an empty text.
  const { title = strings('choose_password.title'), description = strings('choose_password.description') } = props;
  // Showing the terms is the default, and a caller has to pass false to hide the link.
  const { offersTerms = true } = props;
  // isMatch shows the check mark, while isComplete governs the submit button. Without a deviceWay
  // the switch for usesDevice is left out.
  const { password, confirmation, isUnderstood, usesDevice, deviceWay, isMatch, isComplete, change } = newPassword;
  // The return key of the first field moves the focus here. That field uses the submit behavior
  // "submit", which does not blur it first, so the keyboard stays open during the move.
  const confirmationField = useRef<TextInput>(null);
  // Selects how strictly the two fields are compared. For the password "abcdef", a confirmation of
  // "abc" is accepted while the field has the focus and reported once it loses it. "abx" is
  // reported at once, because the password does not start with it, and so is the longer "abcdefg".
  // An empty confirmation is not reported in either case.
  const [isConfirming, setIsConfirming] = useState(false);
  // A partly typed confirmation is not reported as different.
  const isDifferent = isConfirming
    ? !password.startsWith(confirmation)
    : confirmation !== '' && confirmation !== password;
  // Shared by the labels of both password fields, so that they look alike.
  const label = { variant: TextVariant.BodySm, color: TextColor.TextAlternative };

  // Marketing consent has its own box, separate from the acknowledgement, and its state goes to
  // the caller through marketing.onChange instead of newPassword. Without the marketing prop the
  // box is not shown.
  return (
    <Screen
      testID={IDs.CONTAINER_ID}
      onBack={onBack}
      backButtonProps={{ testID: IDs.BACK_BUTTON_ID, isDisabled: isSubmitting }}
      headerEndAccessory={progress}
      footer={
        <NoticeAction
          label={submitLabel}
          isDisabled={!isComplete}
          isLoading={isSubmitting}
          onPress={onSubmit}
          testID={IDs.SUBMIT_BUTTON_ID}
        />
      }
    >
      <PageTitle
        title={title}
        description={description}
        titleTestID={IDs.TITLE_ID}
        descriptionTestID={IDs.DESCRIPTION_ID}
      />
      <Box twClassName="grow gap-6 pb-6">
        <Box gap={2}>
          <Label {...label}>{strings('choose_password.password')}</Label>
          <PasswordInput
            accessibilityLabel={strings('choose_password.password')}
            value={password}
            onChangeText={(text) => change({ password: text })}
            onSubmitEditing={() => confirmationField.current?.focus()}
            submitBehavior="submit"
            returnKeyType="next"
            isDisabled={isSubmitting}
            testID={IDs.NEW_PASSWORD_INPUT_ID}
            toggleTestID={IDs.NEW_PASSWORD_SHOW_ICON_ID}
          />
          <PasswordStrength password={password} testID={IDs.PASSWORD_STRENGTH_ID} />
        </Box>
        <Box gap={2}>
          <Label {...label}>{strings('choose_password.confirm_password')}</Label>
          <PasswordInput
            ref={confirmationField}
            accessibilityLabel={strings('choose_password.confirm_password')}
            value={confirmation}
            onChangeText={(text) => change({ confirmation: text })}
            onFocus={() => setIsConfirming(true)}
            onBlur={() => setIsConfirming(false)}
            returnKeyType="done"
            isError={isDifferent}
            isDisabled={isSubmitting}
            endAccessory={
              isMatch ? (
                <Icon
                  name="Check"
                  size={IconSize.Lg}
                  color={IconColor.SuccessDefault}
                  accessibilityLabel={strings('choose_password.passwords_match')}
                  testID={IDs.CONFIRM_PASSWORD_CHECK_ICON_ID}
                />
              ) : null
            }
            testID={IDs.CONFIRM_PASSWORD_INPUT_ID}
            toggleTestID={IDs.CONFIRM_PASSWORD_SHOW_ICON_ID}
          />
          {isDifferent ? (
            <HelpText severity={HelpTextSeverity.Danger}>{strings('choose_password.passwords_differ')}</HelpText>
          ) : null}
        </Box>
        {deviceWay ? (
          <Box twClassName="flex-row items-center gap-4">
            <Icon name={deviceWay.iconName} size={IconSize.Lg} />
            <Box twClassName="flex-1">
              <Switch
                label={deviceWay.label}
                isOn={usesDevice}
                onValueChange={(isOn) => change({ usesDevice: isOn })}
                isDisabled={isSubmitting}
                testID={IDs.DEVICE_SWITCH_ID}
              />
            </Box>
          </Box>
        ) : null}
      </Box>
      <Acknowledgement
        text={strings('choose_password.i_understand')}
        isChecked={isUnderstood}
        onChange={(isChecked) => change({ isUnderstood: isChecked })}
        isDisabled={isSubmitting}
        testID={IDs.I_UNDERSTAND_CHECKBOX_ID}
        textTestID={IDs.CHECKBOX_TEXT_ID}
      />
      <Box twClassName="ml-8 mt-1 flex-row flex-wrap gap-x-6">
        <TextButton
          textProps={{ variant: TextVariant.BodySm }}
          onPress={() => openHelpLink(HelpLinks.PASSWORD)}
          testID={IDs.LEARN_MORE_LINK_ID}
        >
          {strings('choose_password.learn_more')}
        </TextButton>
        {offersTerms ? <TermsOfUseLink isDisabled={isSubmitting} /> : null}
      </Box>
      {marketing ? (
        <Box twClassName="mt-4">
          <Acknowledgement
            text={strings('choose_password.marketing')}
            isChecked={marketing.isOptedIn}
            onChange={marketing.onChange}
            isDisabled={isSubmitting}
            testID={IDs.MARKETING_CHECKBOX_ID}
            textTestID={IDs.MARKETING_TEXT_ID}
          />
        </Box>
      ) : null}
    </Screen>
  );
}
