import { useEffect, useState } from 'react';
import { EngineHolder } from '~/core/Engine/holder';

const PAUSE_MS = 400;

export type CodeCheck = {
  /** "unknown" if the check has failed: the programme then decides when the code is used. */
  status: 'none' | 'checking' | 'valid' | 'invalid' | 'unknown';
  isVipCode: boolean;
};

const checkReferral = (code: string) =>
  EngineHolder.controllerMessenger.call('RewardsController:validateReferralCode', code);

/** Checks whether a typed referral code exists, a moment after the last key press. */
export const useReferralCodeCheck = (code: string): CodeCheck => useCodeCheck(code, checkReferral);

/** `check` must be a stable function. */
export function useCodeCheck(
  code: string,
  check: (code: string) => Promise<{ valid: boolean; isVipCode?: boolean }>,
): CodeCheck {
  const typed = code.trim();
  const [answer, setAnswer] = useState<CodeCheck & { code: string }>();
  useEffect(() => {
    if (!typed) return undefined;
    let isCurrent = true;
    const settle = (status: CodeCheck['status'], isVipCode = false) =>
      isCurrent && setAnswer({ code: typed, status, isVipCode });
    const timer = setTimeout(() => {
      check(typed).then(
        ({ valid, isVipCode }) => settle(valid ? 'valid' : 'invalid', isVipCode),
        () => settle('unknown'),
      );
    }, PAUSE_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [typed, check]);

  if (!typed) return { status: 'none', isVipCode: false };
  return answer?.code === typed ? answer : { status: 'checking', isVipCode: false };
}
