/*
 * Answers from the simulated phone's settings instead of hardware. Biometrics count as enrolled
 * only while the phone also has at least one kind.
 */
import { simulatedPhone } from '~/platform/simulated-phone';
import type { Biometrics } from './types';

export type { BiometricKind, Biometrics, BiometricsOutcome, BiometricsPrompt, BiometricsStatus } from './types';

export const biometrics: Biometrics = {
  async getStatus() {
    const { biometricKinds, isBiometricsEnrolled, isPasscodeSet } = simulatedPhone.settings;
    return {
      kinds: biometricKinds,
      isEnrolled: isBiometricsEnrolled && biometricKinds.length > 0,
      isPasscodeSet,
    };
  },
  // The title and the cancel label are not passed on, and the passcode is accepted only on
  // request.
  authenticate: async ({ allowPasscode = false }) =>
    simulatedPhone.askOwner({ biometrics: true, passcode: allowPasscode }),
};
