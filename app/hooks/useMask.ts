import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { selectPrivacyMode } from '~/selectors/preferencesController';

/** Returns a function that replaces an amount by dots while the privacy mode is on. */
export function useMask(): (amount: string) => string {
  const isHidden = useSelector(selectPrivacyMode);
  return (amount) => (isHidden ? maskOf(SensitiveTextLength.Short) : amount);
}
