import { InputFaultCode } from '@nembra/keyring-records';
import { useEffect, useState } from 'react';
import { AppLogger } from '~/util/logger';
import { useMoxelAmountOnInput } from './useMoxelAmountOnInput';

const PAUSE_IN_TYPING_MS = 300;

/**
 * The chain's objection to an amount, as text. Undefined if it does not answer, because the amount is checked again
 * before the payment.
 */
export function useAmountFault(value: string, isAsked: boolean): string | undefined {
  const { validateAmountWithMoxel } = useMoxelAmountOnInput();
  const [fault, setFault] = useState<{ value: string; message: string }>();
  useEffect(() => {
    if (!isAsked) return;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      try {
        const { valid, errors } = await validateAmountWithMoxel(value);
        const [error] = errors.filter(({ code }) => code !== InputFaultCode.Unavailable);
        if (isCurrent) setFault(valid || !error ? undefined : { value, message: error.message });
      } catch (error) {
        AppLogger.log('An amount could not be checked', error);
      }
    }, PAUSE_IN_TYPING_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [isAsked, validateAmountWithMoxel, value]);
  return isAsked && fault?.value === value ? fault.message : undefined;
}
