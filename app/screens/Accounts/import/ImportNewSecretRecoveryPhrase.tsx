/*
 * Takes a recovery phrase that is typed, pasted or scanned and imports it as another wallet. All
 * three ways end in changeWords, which updates the list of words and clears the error. On submit
 * the phrase is checked locally, then the password state of a seedless login, and then the import
 * runs. Success empties the form and the clipboard, names the new wallet in a toast and returns to
 * the wallet home. A failure is explained in an alert and leaves the words in place.
 */
import { Button, ButtonIcon, Screen, TextButton, toast, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { SrpInputGrid } from '~/components/UI/RecoveryPhrase';
import { Authentication } from '~/core/Authentication';
import { importNewSecretRecoveryPhrase, isDuplicateAccountError, isDuplicateMnemonicError } from '~/core/Wallets';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { ScannedData } from '~/navigation/routes';
import { createQRScannerNavDetails, QRTabSwitcherScreens } from '~/screens/QRScanner';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { type AlertContent, showAlert } from '~/util/alert';
import { ClipboardHelper, usePastedSecret } from '~/util/clipboard';
import { AppLogger } from '~/util/logger';
import {
  getTrimmedSeedPhraseLength,
  isSRPLengthValid,
  isValidMnemonic,
  MAX_SRP_LENGTH,
  toPhraseText,
  toPhraseWords,
} from '~/util/mnemonic';
import { resetToWalletHome } from '../resetToWalletHome';
import { ImportSRPIDs as ids } from '../testIds';
import { describeBackupFailure } from './describeBackupFailure';

/**
 * One empty word instead of an empty list, so the grid still has a field to type in. It is also
 * the value that clearing the form goes back to.
 */
const NO_PHRASE = [''];
const GRID_IDS = {
  FIRST_INPUT: ids.SEED_PHRASE_INPUT_ID,
  FIELD: `${ids.SRP_INPUT_WORD_NUMBER}-`,
  ERROR: ids.SRP_ERROR,
};

/** Imports a further recovery phrase as a separate wallet. */
export function ImportNewSecretRecoveryPhrase() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const isSocialLogin = useSelector(selectSeedlessOnboardingLoginFlow);
  const [words, setWords] = useState(NO_PHRASE);
  const [error, setError] = useState<string>();
  const [isLoading, setIsLoading] = useState(false);
  const { notePaste, emptyClipboard } = usePastedSecret();
  // Counts the words that are filled in, so the single empty field counts as zero. This number
  // disables the import button, switches the text button between paste and clear, and serves as
  // the base for noticing a paste.
  const count = getTrimmedSeedPhraseLength(words);
  const isEmpty = count === 0;

  // The one place where the words change during editing. An error describes the words that were
  // submitted, so it is dropped with them.
  function changeWords(changed: string[]): void {
    setWords(changed.length > 0 ? changed : NO_PHRASE);
    setError(undefined);
  }
  function edit(edited: string[]): void {
    // A keyboard adds one word at a time, so several at once were pasted.
    if (getTrimmedSeedPhraseLength(edited) > count + 1) notePaste();
    // With 3 words in the form, an edit that leaves 4 counts as typing, while one that leaves 5 is
    // noted as a paste.
    changeWords(edited);
  }
  // One word beyond the limit is kept, so that a longer text is not mistaken for a valid phrase.
  const handleSeedPhraseChange = (text: string) => changeWords(toPhraseWords(text).slice(0, MAX_SRP_LENGTH + 1));
  // The paste is noted directly, because text that arrives through the button doesn't pass through
  // edit and its word count check.
  function paste(): void {
    notePaste();
    // The failure handler is the second argument of then, so it covers the reading of the
    // clipboard but not an error thrown while the text is handled. A failed read is logged and the
    // form stays as it was.
    ClipboardHelper.getString().then(handleSeedPhraseChange, (failure) =>
      AppLogger.error(failure, 'The clipboard could not be read'),
    );
  }

  // The scanner gives parsed data and the raw content. A parsed seed is preferred, and without one
  // the raw text fills the form, where it is checked on submit like typed words. The alert appears
  // when both are empty.
  function onScanSuccess({ seed }: ScannedData, content: string): void {
    const text = seed || content;
    if (text) {
      handleSeedPhraseChange(text);
      return;
    }
    showAlert({
      title: strings('import_new_secret_recovery_phrase.invalid_qr_code_title'),
      message: strings('import_new_secret_recovery_phrase.invalid_qr_code_message'),
    });
  }

  // Runs the checks from cheap to costly and stops at the first that fails. The loading state
  // spans the asynchronous part, during which the inputs and the scan button are disabled.
  async function submit(): Promise<void> {
    const fault = findFault(words);
    setError(fault);
    if (fault) return;
    setIsLoading(true);
    try {
      // An outdated password has to be dealt with before a wallet is added, so the import isn't
      // started. The return still passes through finally, which ends the loading state, and the
      // words are kept for another try.
      if (await Authentication.checkIsSeedlessPasswordOutdated()) {
        await Authentication.checkAndShowSeedlessPasswordOutdatedModal(true);
        return;
      }
      const name = await importNewSecretRecoveryPhrase(toPhraseText(words), undefined, announceDiscovery);
      // The secret is dropped after the import has succeeded and not before, since a user whose
      // import failed would have to enter the whole phrase again.
      setWords(NO_PHRASE);
      emptyClipboard();
      toast({ title: `${name} ${strings('import_new_secret_recovery_phrase.success_2')}`, severity: 'success' });
      resetToWalletHome(navigation);
    } catch (failure) {
      // Reached for any error thrown above, including one from the password check.
      showAlert(describeFailure(failure));
    } finally {
      setIsLoading(false);
    }
  }

  // Opens the scanner on its scanning tab and without the tab switcher. The as const keeps the
  // literal types that the parameters of the route need.
  const scanner = { initialScreen: QRTabSwitcherScreens.Scanner, disableTabber: true, onScanSuccess } as const;
  return (
    <Screen
      testID={ids.CONTAINER}
      onBack={navigation.goBack}
      backButtonProps={{ testID: ids.BACK }}
      headerEndAccessory={
        <ButtonIcon
          testID={ids.QR_CODE_BUTTON}
          iconName="Scan"
          accessibilityLabel={strings('import_private_key.scan')}
          isDisabled={isLoading}
          onPress={() => navigation.navigate(...createQRScannerNavDetails(scanner))}
        />
      }
      footer={
        <Button isFullWidth testID={ids.IMPORT_BUTTON} isDisabled={isEmpty} isLoading={isLoading} onPress={submit}>
          {strings('import_private_key.cta_text')}
        </Button>
      }
    >
      <PageTitle
        titleTestID={ids.SCREEN_TITLE_ID}
        title={strings('import_new_secret_recovery_phrase.title')}
        description={strings(
          `import_new_secret_recovery_phrase.${isSocialLogin ? 'description_social' : 'description'}`,
        )}
      />
      <SrpInputGrid
        testID={ids.SRP_ID_INPUT}
        testIDs={GRID_IDS}
        seedPhrase={words}
        onSeedPhraseChange={edit}
        error={error}
        isDisabled={isLoading}
      />
      <View style={tw('items-end pt-2')}>
        <TextButton testID={ids.PASTE_BUTTON} isDisabled={isLoading} onPress={isEmpty ? paste : () => changeWords([])}>
          {strings(isEmpty ? 'import_new_secret_recovery_phrase.paste' : 'controls.clear')}
        </TextButton>
      </View>
    </Screen>
  );
}

/**
 * Returns the message to display, or undefined for a phrase that may be submitted. The length is
 * tested first, so a phrase with a missing word gets a message about its length and not the
 * general one about an invalid phrase.
 */
function findFault(words: readonly string[]): string | undefined {
  if (!isSRPLengthValid(words)) return strings('import_from_seed.seed_phrase_length_error');
  return isValidMnemonic(toPhraseText(words)) ? undefined : strings('import_from_seed.invalid_seed_phrase');
}

/**
 * Goes from the specific to the general: a phrase that is already present, an account that is
 * already present, a failed backup, then a general message. The two duplicates need no more than a
 * title.
 */
function describeFailure(error: unknown): AlertContent {
  if (isDuplicateMnemonicError(error))
    return { title: strings('import_new_secret_recovery_phrase.error_duplicate_srp') };
  if (isDuplicateAccountError(error))
    return { title: strings('import_new_secret_recovery_phrase.error_duplicate_account') };
  const title = strings('import_new_secret_recovery_phrase.error_title');
  return describeBackupFailure(error) ?? { title, message: strings('import_new_secret_recovery_phrase.error_message') };
}

// The search for used accounts continues after the screen has closed.
function announceDiscovery({ discoveredAccountsCount: count }: { discoveredAccountsCount: number }): void {
  // Stays silent when nothing was found. It uses a toast and no state of the screen, so it works
  // after the screen is gone.
  if (count > 0) toast({ title: strings('import_new_secret_recovery_phrase.discovered', { count }) });
}
