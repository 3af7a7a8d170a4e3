/*
 * Imports one private key that is typed, pasted or scanned. The button strips whitespace from the
 * field and calls submit, while a scanned key is submitted at once without a further press. The
 * import itself and the navigation object are handed to tryPrivateKeyImport, whose result decides
 * whether the form is emptied. A pasted key is noted so that the clipboard can be emptied after a
 * success.
 */
import { ActionListItem, BannerAlert, Button, Input, Screen, useControlWords } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { ScreenshotDeterrent, SECRET_FIELD } from '~/components/UI/RecoveryPhrase';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { ScannedData } from '~/navigation/routes';
import { createQRScannerNavDetails } from '~/screens/QRScanner';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { showAlert } from '~/util/alert';
import { usePastedSecret } from '~/util/clipboard';
import { ImportAccountFromPrivateKeyIDs as ids } from '../testIds';
import { tryPrivateKeyImport } from './tryPrivateKeyImport';

export function ImportPrivateKey() {
  const navigation = useNavigation<NavigationReference>();
  const words = useControlWords();
  const isSocialLogin = useSelector(selectSeedlessOnboardingLoginFlow);
  const [text, setText] = useState('');
  const [isLoading, setIsLoading] = useState(false);
  const { notePaste, emptyClipboard } = usePastedSecret();
  const title = strings('import_private_key.error_title');

  // Takes the key as an argument and not from the state, because a scan submits in the same step
  // in which it fills the field.
  async function submit(privateKey: string): Promise<void> {
    // The button removes whitespace first, so a field with nothing but blanks also ends here. A
    // key broken over two lines, such as "ab12" and "cd34", arrives as "ab12cd34".
    if (!privateKey) return showAlert({ title, message: strings('import_private_key.error_empty_message') });
    setIsLoading(true);
    // A falsy result leaves the text in the field, so the user can correct it and try again.
    if (await tryPrivateKeyImport(privateKey, navigation)) {
      setText('');
      emptyClipboard();
    }
    // Runs after both outcomes, since the field, the scan row and the button stay blocked while
    // loading is set.
    setIsLoading(false);
  }

  function edit(edited: string): void {
    // A keyboard adds one character at a time, so several at once were pasted.
    if (edited.length > text.length + 1) notePaste();
    // With 10 characters in the field, an edit that leaves 11 counts as typing and one that leaves
    // 12 as a paste. Deleting makes the text shorter and isn't noted.
    setText(edited);
  }

  // Sorts the scan by what it contains. A private key wins over a seed, a seed gets an alert of
  // its own because this form doesn't take phrases, and anything else is reported as an error.
  function onScanSuccess({ private_key, seed }: ScannedData): void {
    if (private_key) {
      setText(private_key);
      // The new state isn't visible until the next render, so the scanned key is passed on
      // directly. Reading the text here would submit what the field held before the scan.
      void submit(private_key);
    } else if (seed) {
      showAlert({ title: strings('wallet.error'), message: strings('wallet.logout_to_import_seed') });
    } else {
      showAlert({ title, message: strings('import_private_key.error_message') });
    }
  }

  return (
    <Screen
      testID={ids.CONTAINER}
      onBack={navigation.goBack}
      backButtonProps={{ iconName: 'Close', accessibilityLabel: words.close, testID: ids.CLOSE_BUTTON }}
      footer={
        <Button
          isFullWidth
          testID={ids.IMPORT_BUTTON}
          isLoading={isLoading}
          onPress={() => submit(text.replace(/\s/g, ''))}
        >
          {strings('import_private_key.cta_text')}
        </Button>
      }
    >
      <ScreenshotDeterrent />
      <PageTitle
        title={strings('import_private_key.title')}
        description={strings(`import_private_key.${isSocialLogin ? 'description_social' : 'description'}`)}
      />
      <Input
        {...SECRET_FIELD}
        testID={ids.PRIVATE_KEY_INPUT_BOX}
        accessibilityLabel={strings('import_private_key.label')}
        placeholder={strings('import_private_key.placeholder')}
        multiline
        isDisabled={isLoading}
        value={text}
        onChangeText={edit}
        twClassName="items-stretch py-1"
        style={{ minHeight: 120 }}
        inputStyle={{ textAlignVertical: 'top' }}
      />
      <ActionListItem
        iconName="Scan"
        label={strings('import_private_key.scan')}
        isDisabled={isLoading}
        onPress={() => navigation.navigate(...createQRScannerNavDetails({ disableTabber: true, onScanSuccess }))}
      />
      <BannerAlert severity="warning" twClassName="mt-2" description={strings('import_private_key.not_in_phrase')} />
    </Screen>
  );
}
