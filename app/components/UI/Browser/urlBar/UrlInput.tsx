/*
 * Shows a controlled text field with a cancel button beside it. The caller owns the text: an edit
 * goes out through `onChangeText` and appears only once it comes back as `text`. The field takes
 * the focus as soon as it appears.
 */
import { ButtonIcon, ButtonIconSize, Input, TextButton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { BrowserURLBarSelectorsIDs as IDs } from '../testIds';

type UrlInputProps = {
  /**
   * The text present at focus is selected, so the first key replaces it. When it is empty, the
   * clear button is hidden.
   */
  text: string;
  /**
   * The clear button calls this with an empty string, which leaves the field open.
   */
  onChangeText(text: string): void;
  /**
   * Gets no argument, as the caller already holds the text.
   */
  onSubmit(): void;
  onCancel(): void;
};

/** Replaces the address bar while the user types an address or a search. */
export function UrlInput({ text, onChangeText, onSubmit, onCancel }: UrlInputProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center gap-3 py-2 pl-4 pr-4')}>
      <Input
        testID={IDs.URL_INPUT}
        value={text}
        onChangeText={onChangeText}
        onSubmitEditing={onSubmit}
        placeholder={strings('browser.no_address')}
        accessibilityLabel={strings('browser.no_address')}
        autoFocus
        selectTextOnFocus
        autoCapitalize="none"
        autoCorrect={false}
        inputMode="url"
        returnKeyType="go"
        twClassName="min-h-11 min-w-0 flex-1"
        endAccessory={
          text ? (
            <ButtonIcon
              iconName="Close"
              size={ButtonIconSize.Sm}
              accessibilityLabel={strings('controls.clear')}
              onPress={() => onChangeText('')}
              testID={IDs.URL_CLEAR_ICON}
            />
          ) : null
        }
      />
      <TextButton onPress={onCancel} testID={IDs.CANCEL_BUTTON_ON_BROWSER_ID}>
        {strings('browser.cancel')}
      </TextButton>
    </View>
  );
}
