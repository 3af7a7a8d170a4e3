import { useState } from 'react';
import { AuthenticationType, type NewWalletAuthData } from '~/core/Authentication';
import { useDeviceAuthentication } from '~/screens/Login';
import { passwordRequirementsMet } from '~/util/password';

/** What is chosen on the password step. Its screen keeps it, so that it outlasts the other steps. */
export function useNewPassword() {
  const { way: deviceWay } = useDeviceAuthentication();
  const [choice, setChoice] = useState({ password: '', confirmation: '', isUnderstood: false, usesDevice: true });
  const { password, confirmation, isUnderstood, usesDevice } = choice;
  const isMatch = passwordRequirementsMet(password) && password === confirmation;
  const authData: NewWalletAuthData = {
    currentAuthType: deviceWay && usesDevice ? deviceWay.type : AuthenticationType.PASSWORD,
  };
  const change = (changes: Partial<typeof choice>) => setChoice((before) => ({ ...before, ...changes }));
  return { ...choice, change, deviceWay, authData, isMatch, isComplete: isMatch && isUnderstood };
}

export type NewPassword = ReturnType<typeof useNewPassword>;
