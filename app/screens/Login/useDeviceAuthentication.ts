import type { IconName } from '@nembra/design-system';
import { useCallback, useEffect, useState } from 'react';
import { Authentication, AuthenticationType, isOsAuthType } from '~/core/Authentication';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';

/** How the phone can verify its owner. */
type DeviceWay = { type: AuthenticationType; iconName: IconName; label: string; isSetUp: boolean };

/**
 * Whether the phone's biometrics or passcode can unlock the wallet, and the user's choice to change that at this login.
 */
export function useDeviceAuthentication() {
  const [way, setWay] = useState<DeviceWay>();
  const [wish, setWish] = useState<boolean>();

  const refresh = useCallback(() => {
    readDeviceWay().then(setWay, (error) => AppLogger.error(error, 'The phone did not tell how it unlocks'));
  }, []);
  useEffect(refresh, [refresh]);

  const isWanted = wish ?? way?.isSetUp ?? false;

  /** Never rejects, because the wallet is already open. After a failure the old method stays. */
  async function applyWish(password: string): Promise<void> {
    try {
      // Read again: after a password change on another phone, the unlock has deleted the stored password.
      const current = await readDeviceWay();
      if (!way || !current || isWanted === current.isSetUp) return;
      await Authentication.storePassword(password, isWanted ? way.type : AuthenticationType.PASSWORD);
    } catch (error) {
      AppLogger.error(error, 'The way to unlock could not be changed');
    }
  }

  return { way, isWanted, setWish, applyWish, refresh };
}

async function readDeviceWay(): Promise<DeviceWay | undefined> {
  const { currentAuthType } = await Authentication.getType();
  const { osAuthType, availableBiometryType } = await Authentication.getAuthCapabilities({
    osAuthEnabled: true,
    allowLoginWithRememberMe: false,
  });
  if (!osAuthType) return undefined;
  // Without an enrolled finger or face, the phone does not release a password that is kept behind biometrics.
  const isReleased = currentAuthType !== AuthenticationType.BIOMETRIC || availableBiometryType !== undefined;
  const isSetUp = isReleased && isOsAuthType(currentAuthType);
  const type = isSetUp ? currentAuthType : osAuthType;
  if (type === AuthenticationType.PASSCODE || !availableBiometryType) {
    return { type, isSetUp, iconName: 'Mobile', label: strings('login.unlock_with_passcode') };
  }
  return availableBiometryType === 'fingerprint'
    ? { type, isSetUp, iconName: 'Fingerprint', label: strings('login.unlock_with_fingerprint') }
    : { type, isSetUp, iconName: 'FaceId', label: strings('login.unlock_with_face') };
}
