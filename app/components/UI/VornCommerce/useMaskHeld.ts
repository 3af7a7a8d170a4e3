import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { selectPrivacyMode } from '~/selectors/preferencesController';

const MASK = maskOf(SensitiveTextLength.Short);
const mask = () => MASK;
const show = (held: string) => held;

/** Masks what the wallet holds while the user hides balances. */
export const useMaskHeld = (): ((held: string) => string) => (useSelector(selectPrivacyMode) ? mask : show);
