import { ToastSeverity, toast } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { isSRPLengthValid, isValidMnemonic, toPhraseText } from '~/util/mnemonic';

/** Whether the words are a valid recovery phrase. Otherwise `onError` receives the reason. */
export function validateSeedPhrase(words: readonly string[], onError: (message: string) => void): boolean {
  if (!isSRPLengthValid(words)) {
    toast({ title: strings('import_from_seed.seed_phrase_length_error'), severity: ToastSeverity.Danger });
    return false;
  }
  if (isValidMnemonic(toPhraseText(words))) return true;
  onError(strings('import_from_seed.invalid_seed_phrase'));
  return false;
}
