/*
 * Lets the user type, paste or scan an inviter's address, and shows one problem or a confirmation
 * below it. The parent owns the text, while this component keeps the focus state and the error of
 * a refused paste or scan. Typed text reaches the parent even if it is invalid, so that it can be
 * completed; pasted and scanned text must first pass the address check. The parent has to check
 * the value itself before it submits.
 */
import {
  Box,
  ButtonIcon,
  fontFace,
  HelpText,
  HelpTextSeverity,
  IconColor,
  Input,
  Label,
  Text,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { ADDRESS_LENGTH } from '@nembra/primitives';
import { isValidVornReferralAddress } from '@nembra/vorn-protocol';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { strings, type TextKey } from '~/locales/i18n';
import { RouteNames, type ScannedData } from '~/navigation/routes';
import { createQRScannerNavDetails, QRTabSwitcherScreens } from '~/screens/QRScanner';
import { ClipboardHelper } from '~/util/clipboard';
import { InviterPolicyHelp } from './InviterPolicyHelp';
import { InviterFieldSelectorsIDs as IDs } from './testIds';
import type { InviterPolicyResult } from './useVornInviterPolicy';

export type InviterFieldProps = {
  value: string;
  /** Receives the text without white space. */
  onChange: (inviter: string) => void;
  /**
   * Used for the help text alone; it does not affect whether the address counts as valid.
   */
  policyResult: InviterPolicyResult;
  /** Error of the last registration. */
  errorKey?: TextKey;
  isDisabled?: boolean;
};

/** The inviter's address, typed, pasted or scanned. It is shown in full, because the choice is permanent. */
export function InviterField({ value, onChange, policyResult, errorKey, isDisabled }: InviterFieldProps) {
  const navigation = useNavigation();
  // Set when pasted or scanned text is refused. The field keeps its previous value then, and the
  // next accepted change clears the error.
  const [intakeErrorKey, setIntakeErrorKey] = useState<TextKey>();
  const [isTyping, setIsTyping] = useState(false);
  const isValid = isValidVornReferralAddress(value);
  // An unfinished address is no mistake yet. "0x12" gives no error while the field has focus, but
  // does after it loses it; text of full length is judged at once. An empty field is not marked as
  // wrong.
  const isWrong = !isValid && value !== '' && (!isTyping || value.length >= ADDRESS_LENGTH);
  // One problem at a time: a refused paste or scan comes first, then an invalid address, then the
  // error of the last registration.
  const problemKey = intakeErrorKey ?? (isWrong ? 'choose_password.invalid_inviter_wallet' : errorKey);

  const change = (text: string) => {
    setIntakeErrorKey(undefined);
    // Removes white space inside the text too, so an address that was broken over two lines is
    // joined again.
    onChange(text.replace(/\s/g, ''));
  };
  // Do not show pasted text that is no address: it might be a secret.
  const take = (text: string, refusalKey: TextKey) =>
    isValidVornReferralAddress(text.trim()) ? change(text) : setIntakeErrorKey(refusalKey);
  // A clipboard that cannot be read yields an empty text, which goes through the same check
  // instead of throwing.
  const paste = async () => take(await ClipboardHelper.getString().catch(() => ''), 'vorn_registration.paste_error');
  const scan = () => {
    const scanner = createQRScannerNavDetails({
      initialScreen: QRTabSwitcherScreens.Scanner,
      disableTabber: true,
      origin: RouteNames.VORN_WALLET_REGISTRATION,
      // Prefers the address that the scanner has extracted, and falls back to the whole scanned
      // text.
      onScanSuccess: (data: ScannedData, text: string) =>
        take(data.target_address ?? text, 'vorn_registration.scan_error'),
    });
    // Pushing puts the scanner on top of the current screen, which stays mounted, so the text
    // typed so far and the callback remain usable.
    navigation.dispatch(StackActions.push(...scanner));
  };

  // Shown above the field and also read out for the input, which has no visible label of its own.
  const label = strings('choose_password.inviter_wallet');
  return (
    <Box gap={2}>
      <Box twClassName="flex-row items-center gap-2">
        <Label variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="flex-1">
          {label}
        </Label>
        <ButtonIcon
          iconName="Paste"
          accessibilityLabel={strings('vorn_registration.paste')}
          isDisabled={isDisabled}
          onPress={paste}
        />
        <ButtonIcon
          iconName="Scan"
          accessibilityLabel={strings('vorn_registration.scan')}
          isDisabled={isDisabled}
          onPress={scan}
          testID={IDs.INVITER_WALLET_SCAN_BUTTON_ID}
        />
      </Box>
      <Input
        multiline
        numberOfLines={2}
        submitBehavior="blurAndSubmit"
        value={value}
        onChangeText={change}
        onFocus={() => setIsTyping(true)}
        onBlur={() => setIsTyping(false)}
        placeholder="0x…"
        accessibilityLabel={label}
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect={false}
        spellCheck={false}
        isDisabled={isDisabled}
        isError={problemKey !== undefined}
        inputStyle={{ fontFamily: fontFace({ isMono: true }) }}
        endAccessory={
          value ? (
            <ButtonIcon
              iconName="Close"
              iconProps={{ color: IconColor.IconAlternative }}
              accessibilityLabel={strings('vorn_registration.clear')}
              isDisabled={isDisabled}
              onPress={() => change('')}
            />
          ) : null
        }
        testID={IDs.INVITER_WALLET_INPUT_ID}
      />
      {problemKey ? (
        <HelpText severity={HelpTextSeverity.Danger} testID={IDs.INVITER_WALLET_ERROR_ID}>
          {strings(problemKey)}
        </HelpText>
      ) : null}
      {isValid && !problemKey ? (
        <HelpText severity={HelpTextSeverity.Success} showIcon>
          {strings('vorn_registration.valid_address')}
        </HelpText>
      ) : null}
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('vorn_registration.description')}
      </Text>
      <InviterPolicyHelp policyResult={policyResult} />
    </Box>
  );
}
