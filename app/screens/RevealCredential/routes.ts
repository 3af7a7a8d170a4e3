import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions } from '~/util/navigation/nativeStackOptions';
import { RevealPrivateCredential } from './RevealPrivateCredential';

export const REVEAL_CREDENTIAL_SCREENS: ScreenTable = {
  // It begins as a card that leaves the screen behind it in sight.
  [RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL]: {
    getComponent: () => RevealPrivateCredential,
    options: addDeviceVerificationCodeScreenOptions,
  },
};
