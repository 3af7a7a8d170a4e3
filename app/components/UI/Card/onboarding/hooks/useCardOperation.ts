import type {
  CardSDK,
  EmailVerification,
  PersonalDetails,
  PhoneNumber,
  PhoneVerification,
  PhysicalAddress,
} from '@nembra/card-controller';
import { useCallback, useRef, useState } from 'react';
import { useCardSDK } from '~/hooks/useCardSDK';
import { strings } from '~/locales/i18n';
import { getErrorMessage, isRefused, isUnanswered } from '../rules/issuerErrors';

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

/**
 * Checks a code. If the answer was lost, the issuer may have accepted the code, and refuses it from then on. Only a new
 * code helps in that case, so the error says so.
 */
function useCodeCheck<Request, Result>(operate: (sdk: CardSDK, request: Request) => Promise<Result>) {
  const { run: check, error, ...state } = useCardOperation(operate);
  const mayBeUsed = useRef(false);
  const [isUsed, setIsUsed] = useState(false);
  const run = useCallback(
    async (request: Request): Promise<Result> => {
      try {
        return await check(request);
      } catch (failure) {
        setIsUsed(mayBeUsed.current && isRefused(failure));
        mayBeUsed.current ||= isUnanswered(failure);
        throw failure;
      }
    },
    [check],
  );
  return {
    run,
    ...state,
    error: error && isUsed ? strings('card.card_authentication.errors.invalid_otp_code') : error,
  };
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
  const { run: verifyEmailCode, ...state } = useCodeCheck(operations.verifyEmail);
  return { verifyEmailCode, ...state };
}
export function usePhoneVerificationSend() {
  const { run: sendPhoneVerification, ...state } = useCardOperation(operations.sendPhone);
  return { sendPhoneVerification, ...state };
}
export function usePhoneVerificationVerify() {
  const { run: verifyPhoneVerification, ...state } = useCodeCheck(operations.verifyPhone);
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
