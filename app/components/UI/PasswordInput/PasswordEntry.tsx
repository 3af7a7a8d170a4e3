import { Box, HelpText, HelpTextSeverity, Label, TextColor, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { PasswordInput } from './PasswordInput';

export type PasswordEntryProps = {
  password: string;
  onPasswordChange: (password: string) => void;
  onSubmit: () => void;
  /** Why the last attempt failed; empty when it did not. */
  warningMessage: string;
  testID?: string;
  warningTestID?: string;
};

/** Asks for the wallet's password before a secret is shown. */
export function PasswordEntry(props: PasswordEntryProps) {
  const { password, onPasswordChange, onSubmit, warningMessage, testID, warningTestID } = props;
  const label = strings('reveal_credential.password');
  return (
    <Box gap={2}>
      <Label variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {label}
      </Label>
      <PasswordInput
        accessibilityLabel={label}
        value={password}
        onChangeText={onPasswordChange}
        onSubmitEditing={onSubmit}
        submitBehavior="submit"
        returnKeyType="done"
        isError={warningMessage !== ''}
        testID={testID}
      />
      {warningMessage ? (
        <HelpText severity={HelpTextSeverity.Danger} testID={warningTestID}>
          {warningMessage}
        </HelpText>
      ) : null}
    </Box>
  );
}
