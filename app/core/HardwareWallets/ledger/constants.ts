import { LEDGER_BIP44_PATH, LEDGER_LEGACY_PATH, LEDGER_LIVE_PATH } from '@nembra/ledger-keyring';

export const LEDGER_LIVE_STRING = 'Ledger Live';
export const LEDGER_BIP44_STRING = 'Ledger BIP44';
export const LEDGER_LEGACY_STRING = 'Ledger Legacy';
export const LEDGER_UNKNOWN_STRING = 'unknown';

/** The derivation paths for a device's accounts, with the names that users know. */
export const LEDGER_PATHS = [
  { path: LEDGER_LIVE_PATH, label: LEDGER_LIVE_STRING },
  { path: LEDGER_LEGACY_PATH, label: LEDGER_LEGACY_STRING },
  { path: LEDGER_BIP44_PATH, label: LEDGER_BIP44_STRING },
] as const;

export function getLedgerPathLabel(path: string): string {
  return LEDGER_PATHS.find((scheme) => scheme.path === path)?.label ?? LEDGER_UNKNOWN_STRING;
}

export const LedgerPageOperation = { GET_FIRST_PAGE: 0, GET_NEXT_PAGE: 1, GET_PREVIOUS_PAGE: -1 } as const;
export type LedgerPageOperation = (typeof LedgerPageOperation)[keyof typeof LedgerPageOperation];

const MODEL_NAMES = ['Ledger Flex', 'Ledger Nano X', 'Ledger Nano'];

/** Reduces a device's name to its model, without the letters that identify the single device. */
export function sanitizeDeviceName(name: string | undefined): string {
  return MODEL_NAMES.find((model) => name?.startsWith(model)) ?? name ?? '';
}
