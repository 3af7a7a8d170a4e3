import {
  ButtonIcon,
  CopyButton,
  FontFamily,
  HelpText,
  IconColor,
  Input,
  Spinner,
  TextColor,
  useIsTextEnlarged,
} from '@nembra/design-system';
import { ADDRESS_LENGTH } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type ScannedData } from '~/navigation/routes';
import { createQRScannerNavDetails } from '~/screens/QRScanner';
import { showAlert } from '~/util/alert';
import { ClipboardHelper } from '~/util/clipboard';
import { isEnsName } from '~/util/ens';
import { AddContactViewSelectorsIDs as ids } from '../testIds';
import { type AddressCheck, describeAddressError } from './useAddressCheck';

export type AddressFieldProps = {
  value: string;
  check: AddressCheck;
  isEditable: boolean;
  onChange: (text: string) => void;
};

/** The field for a contact's address, which can be typed, pasted, scanned or looked up by name. */
export function AddressField({ value, check, isEditable, onChange }: AddressFieldProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const [isTyping, setIsTyping] = useState(false);
  const label = strings('address_book.address');
  const isUnfinished = isTyping && value.length < ADDRESS_LENGTH && !isEnsName(value);
  const message = check.addressError && !isUnfinished ? describeAddressError(check.addressError) : undefined;
  const error = check.readyAddress ? undefined : message;

  // Uses only the parsed address, because the scanned code may contain a private key.
  function onScanSuccess({ target_address }: ScannedData): void {
    if (target_address) onChange(target_address);
    else showAlert({ title: strings('address_book.no_address_in_code') });
  }

  const drawControl = () => {
    if (!isEditable) {
      return (
        <CopyButton
          copyText={value}
          onCopy={ClipboardHelper.setString}
          accessibilityLabel={strings('multichain_accounts.copy_address')}
        />
      );
    }
    if (check.isChecking) return <Spinner />;
    return (
      <ButtonIcon
        iconName="Scan"
        iconProps={{ color: IconColor.IconAlternative }}
        accessibilityLabel={strings('address_book.scan')}
        onPress={() =>
          navigate(
            ...createQRScannerNavDetails({
              disableTabber: true,
              origin: RouteNames.SETTINGS.CONTACT_FORM,
              onScanSuccess,
            }),
          )
        }
      />
    );
  };

  return (
    <LabeledField label={label} error={error}>
      <Input
        testID={ids.ADDRESS_INPUT}
        accessibilityLabel={label}
        placeholder={strings('address_book.address_placeholder')}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        multiline
        numberOfLines={useIsTextEnlarged() ? 4 : 2}
        isReadOnly={!isEditable}
        isError={error !== undefined}
        value={value}
        onChangeText={(text) => onChange(text.replace(/\s/g, ''))}
        onFocus={() => setIsTyping(true)}
        onBlur={() => setIsTyping(false)}
        endAccessory={drawControl()}
      />
      {check.toEnsAddress ? (
        <HelpText color={TextColor.TextAlternative} fontFamily={FontFamily.Mono}>
          {check.toEnsAddress}
        </HelpText>
      ) : null}
      {message && !error ? <HelpText severity="warning">{message}</HelpText> : null}
    </LabeledField>
  );
}
