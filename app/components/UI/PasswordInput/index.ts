export * from './getPasswordWarning';
export * from './PasswordEntry';
export { PasswordInput, type PasswordInputProps } from './PasswordInput';
export * from './PasswordVisibilityToggle';
