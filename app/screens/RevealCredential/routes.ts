import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions } from '~/util/navigation/nativeStackOptions';
import { RevealPrivateCredential } from './RevealPrivateCredential';

export const REVEAL_CREDENTIAL_SCREENS: ScreenTable = {
  // Opens as a transparent card, so that the previous screen stays visible behind it.
  [RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL]: {
    getComponent: () => RevealPrivateCredential,
    options: addDeviceVerificationCodeScreenOptions,
  },
};
