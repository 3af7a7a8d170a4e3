import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { selectPrivacyMode } from '~/selectors/preferencesController';

/** Writes an amount as it is, or as dots while the user hides amounts. */
export function useMask(): (amount: string) => string {
  const isHidden = useSelector(selectPrivacyMode);
  return (amount) => (isHidden ? maskOf(SensitiveTextLength.Short) : amount);
}
