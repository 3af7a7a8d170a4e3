import { ButtonIcon, IconColor, Input, type InputProps } from '@nembra/design-system';
import { useState } from 'react';
import { strings } from '~/locales/i18n';

export type PasswordInputProps = Omit<InputProps, 'secureTextEntry' | 'endAccessory'>;

/** A field for a password, with an eye that shows it. Shown or not, the keyboard learns nothing from it. */
export function PasswordInput(props: PasswordInputProps) {
  const [isShown, setIsShown] = useState(false);
  return (
    <Input
      autoCapitalize="none"
      autoComplete="off"
      autoCorrect={false}
      spellCheck={false}
      importantForAutofill="no"
      {...props}
      secureTextEntry={!isShown}
      keyboardType={isShown ? 'visible-password' : 'default'}
      endAccessory={
        <ButtonIcon
          iconName={isShown ? 'Eye' : 'EyeSlash'}
          iconProps={{ color: IconColor.IconAlternative }}
          accessibilityLabel={strings(isShown ? 'login.hide_password' : 'login.show_password')}
          onPress={() => setIsShown(!isShown)}
        />
      }
    />
  );
}
