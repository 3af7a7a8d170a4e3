import { ButtonIcon, type ButtonIconProps } from '@nembra/design-system';
import { LoginViewSelectors } from './testIds';

export function DeviceAuthenticationButton({ hidden, ...props }: ButtonIconProps & { hidden: boolean }) {
  return hidden ? null : <ButtonIcon {...props} testID={LoginViewSelectors.DEVICE_AUTHENTICATION_ICON} />;
}
