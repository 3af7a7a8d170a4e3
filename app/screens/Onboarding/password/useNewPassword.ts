import { useState } from 'react';
import { AuthenticationType, type NewWalletAuthData } from '~/core/Authentication';
import { useDeviceAuthentication } from '~/screens/Login';
import { passwordRequirementsMet } from '~/util/password';

type Choice = { password: string; confirmation: string; isUnderstood: boolean; usesDevice?: boolean };

/** The state of the password step. The screen keeps it, so that it is not lost on other steps. */
export function useNewPassword({ isForOldWallet = false } = {}) {
  const { way: deviceWay } = useDeviceAuthentication();
  const [choice, setChoice] = useState<Choice>({ password: '', confirmation: '', isUnderstood: false });
  const { password, confirmation, isUnderstood } = choice;
  // For an existing wallet, biometric unlock is preselected only if it was already on.
  const usesDevice = choice.usesDevice ?? (!isForOldWallet || Boolean(deviceWay?.isSetUp));
  const isMatch = passwordRequirementsMet(password) && password === confirmation;
  const authData: NewWalletAuthData = {
    currentAuthType: deviceWay && usesDevice ? deviceWay.type : AuthenticationType.PASSWORD,
  };
  const change = (changes: Partial<Choice>) => setChoice((before) => ({ ...before, ...changes }));
  return { ...choice, usesDevice, change, deviceWay, authData, isMatch, isComplete: isMatch && isUnderstood };
}

export type NewPassword = ReturnType<typeof useNewPassword>;
