import {
  ButtonIcon,
  IconColor,
  Input,
  Spinner,
  TextButton,
  toast,
  useControlWords,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type ScannedData } from '~/navigation/routes';
import { createQRScannerNavDetails, QRTabSwitcherScreens, readScannedText } from '~/screens/QRScanner';
import { showAlert } from '~/util/alert';
import { ClipboardHelper } from '~/util/clipboard';
import { SendRecipientSelectorsIDs as ids } from '../testIds';
import type { RecipientInputMethod } from './useRecipientSelectionMetrics';

type RecipientAddressInputProps = {
  value: string;
  isError: boolean;
  isResolving?: boolean;
  /**
   * True while a payment to the entered recipient is being prepared: a changed address would lead to a second payment.
   */
  isReadOnly?: boolean;
  /** Describes what can be typed. By default, an address or a name. */
  label?: string;
  /** `requestedChainId` is the network named in a payment link. */
  onChange(text: string, method: RecipientInputMethod, requestedChainId?: Hex): void;
  onSubmit(): void;
};

/**
 * The characters that fit on one line of a small phone. An address is shown in full: most need two lines, Stellar's
 * three.
 */
const LINE_LENGTH = 24;
const MOST_LINES = 3;

/** A field for an address or a name, which can be typed, pasted or scanned. */
export function RecipientAddressInput({
  value,
  isError,
  isResolving,
  isReadOnly,
  label = strings('send.recipient_field'),
  onChange,
  onSubmit,
}: RecipientAddressInputProps) {
  const tw = useTailwind();
  const words = useControlWords();
  const isEnlarged = useIsTextEnlarged();
  const { navigate } = useNavigation<NavigationReference>();
  const lines = Math.min(MOST_LINES, Math.max(1, Math.ceil(value.length / LINE_LENGTH)));

  async function paste(): Promise<void> {
    const text = (await ClipboardHelper.getString().catch(() => '')).trim();
    const { private_key, target_address, chain_id } = readScannedText(text);
    // A secret that was copied earlier must not appear on the screen. A recovery phrase contains blanks, an address or
    // a name does not.
    if (target_address) onChange(target_address, 'pasted', chain_id);
    else if (!text || /\s/.test(text) || private_key) toast({ title: strings('send.nothing_to_paste') });
    else onChange(text, 'pasted');
  }

  function onScanSuccess({ target_address, chain_id }: ScannedData): void {
    if (target_address) onChange(target_address, 'qr_scan', chain_id);
    else showAlert({ title: strings('address_book.no_address_in_code') });
  }

  const scan = () =>
    navigate(
      ...createQRScannerNavDetails({
        initialScreen: QRTabSwitcherScreens.Scanner,
        disableTabber: true,
        origin: RouteNames.SEND_FLOW.SEND_TO,
        onScanSuccess,
      }),
    );

  const pasteButton = (
    <TextButton testID={ids.PASTE_BUTTON} onPress={paste}>
      {strings('qr_scanner.paste')}
    </TextButton>
  );
  const isEmpty = !value && !isResolving && !isReadOnly;

  const drawControls = () => {
    if (isResolving || isReadOnly) return <Spinner />;
    const iconProps = { color: IconColor.IconAlternative };
    if (value) {
      const clear = () => onChange('', 'manual');
      return <ButtonIcon iconName="Close" iconProps={iconProps} accessibilityLabel={words.clear} onPress={clear} />;
    }
    return (
      <View style={tw('flex-row items-center gap-3')}>
        {isEnlarged ? null : pasteButton}
        <ButtonIcon
          testID={ids.SCAN_BUTTON}
          iconName="Scan"
          iconProps={iconProps}
          accessibilityLabel={strings('address_book.scan')}
          onPress={scan}
        />
      </View>
    );
  };

  const input = (
    <Input
      testID={ids.ADDRESS_INPUT}
      accessibilityLabel={label}
      placeholder={label}
      autoCapitalize="none"
      autoComplete="off"
      autoCorrect={false}
      spellCheck={false}
      returnKeyType="go"
      multiline
      numberOfLines={isEnlarged ? (lines > 1 ? lines + 2 : 2) : lines}
      submitBehavior="blurAndSubmit"
      // In a browser, this makes Enter submit a field with several lines.
      blurOnSubmit
      isError={isError}
      isReadOnly={isReadOnly}
      value={value}
      onChangeText={(text) => onChange(text.replace(/\n/g, ''), 'manual')}
      onSubmitEditing={onSubmit}
      endAccessory={drawControls()}
    />
  );
  if (!isEnlarged) return input;
  // In the field, the enlarged button would cut off the words that say what to enter.
  return (
    <View style={tw('gap-2')}>
      {input}
      {isEmpty ? <View style={tw('flex-row justify-end')}>{pasteButton}</View> : null}
    </View>
  );
}
