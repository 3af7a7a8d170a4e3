export { getPasswordWarning } from './getPasswordWarning';
export { PasswordEntry, type PasswordEntryProps } from './PasswordEntry';
export { PasswordInput, type PasswordInputProps } from './PasswordInput';
export { PasswordSheet } from './PasswordSheet';
export { PasswordVisibilityToggle, type PasswordVisibilityToggleProps } from './PasswordVisibilityToggle';
export { UsePasskeyButton } from './UsePasskeyButton';
