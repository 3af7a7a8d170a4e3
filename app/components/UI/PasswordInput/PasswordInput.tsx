import { Input, type InputProps } from '@nembra/design-system';
import { useState } from 'react';
import { PasswordVisibilityToggle } from './PasswordVisibilityToggle';

export type PasswordInputProps = Omit<InputProps, 'secureTextEntry'> & { toggleTestID?: string };

/**
 * A password field with a button that shows the text. The keyboard never learns from it, whether the text is visible or
 * not.
 */
export function PasswordInput({ endAccessory, toggleTestID, ...props }: PasswordInputProps) {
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
        <>
          {endAccessory}
          <PasswordVisibilityToggle isVisible={isShown} onToggle={() => setIsShown(!isShown)} testID={toggleTestID} />
        </>
      }
    />
  );
}
