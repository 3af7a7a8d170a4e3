import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { selectPrivacyMode } from '~/selectors/preferencesController';

const MASK = maskOf(SensitiveTextLength.Short);
const mask = () => MASK;
const show = (held: string) => held;

/** Returns a function that masks the wallet's balances in privacy mode. */
export const useMaskHeld = (): ((held: string) => string) => (useSelector(selectPrivacyMode) ? mask : show);
