import type {
  CardSDK,
  EmailVerification,
  PersonalDetails,
  PhoneNumber,
  PhoneVerification,
  PhysicalAddress,
} from '@nembra/card-controller';
import { useCallback, useState } from 'react';
import { useCardSDK } from '~/hooks/useCardSDK';
import { getErrorMessage } from '../rules/issuerErrors';

const AT_REST = { isLoading: false, isSuccess: false, isError: false, error: undefined as string | undefined };

/** Runs one operation of an application, and returns its state for the screen. A failure is also thrown. */
function useCardOperation<Request, Result>(operate: (sdk: CardSDK, request: Request) => Promise<Result>) {
  const { sdk } = useCardSDK();
  const [state, setState] = useState(AT_REST);
  const run = useCallback(
    async (request: Request): Promise<Result> => {
      if (!sdk) throw new Error('Card SDK not initialized');
      setState({ ...AT_REST, isLoading: true });
      try {
        const result = await operate(sdk, request);
        setState({ ...AT_REST, isSuccess: true });
        return result;
      } catch (error) {
        setState({ ...AT_REST, isError: true, error: getErrorMessage(error) });
        throw error;
      }
    },
    [sdk, operate],
  );
  const clearError = useCallback(() => setState((before) => ({ ...before, isError: false, error: undefined })), []);
  const reset = useCallback(() => setState(AT_REST), []);
  return { run, ...state, clearError, reset };
}

const operations = {
  sendEmail: (sdk: CardSDK, email: string) => sdk.emailVerificationSend({ email }),
  verifyEmail: (sdk: CardSDK, request: EmailVerification) => sdk.emailVerificationVerify(request),
  sendPhone: (sdk: CardSDK, request: PhoneNumber) => sdk.phoneVerificationSend(request),
  verifyPhone: (sdk: CardSDK, request: PhoneVerification) => sdk.phoneVerificationVerify(request),
  personalDetails: (sdk: CardSDK, request: PersonalDetails) => sdk.registerPersonalDetails(request),
  address: (sdk: CardSDK, request: PhysicalAddress) => sdk.registerPhysicalAddress(request),
};

export function useEmailVerificationSend() {
  const { run: sendEmailVerification, ...state } = useCardOperation(operations.sendEmail);
  return { sendEmailVerification, ...state };
}
export function useEmailVerificationVerify() {
  const { run: verifyEmailCode, ...state } = useCardOperation(operations.verifyEmail);
  return { verifyEmailCode, ...state };
}
export function usePhoneVerificationSend() {
  const { run: sendPhoneVerification, ...state } = useCardOperation(operations.sendPhone);
  return { sendPhoneVerification, ...state };
}
export function usePhoneVerificationVerify() {
  const { run: verifyPhoneVerification, ...state } = useCardOperation(operations.verifyPhone);
  return { verifyPhoneVerification, ...state };
}
export function useRegisterPersonalDetails() {
  const { run: registerPersonalDetails, ...state } = useCardOperation(operations.personalDetails);
  return { registerPersonalDetails, ...state };
}
export function useRegisterPhysicalAddress() {
  const { run: registerAddress, ...state } = useCardOperation(operations.address);
  return { registerAddress, ...state };
}
