/*
 * Collects a recovery phrase as a list of words and lets the user go on once the list validates.
 * The words belong to the parent: typing, pasting and scanning all end in change, which clears the
 * old error and passes the new list up, and the next render brings it back as a prop. The
 * component itself keeps the error message, which it hands to the input grid. Continue validates
 * the list, then empties the clipboard and gives control to the parent.
 */
import { Box, ButtonIcon, Screen, TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { createSeedphraseModalNavDetails, SrpInputGrid, validateSeedPhrase } from '~/components/UI/RecoveryPhrase';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { clipboard } from '~/platform/clipboard';
import { createQRScannerNavDetails, QRTabSwitcherScreens } from '~/screens/QRScanner';
import { selectAddDeviceSyncEnabled } from '~/selectors/qrSyncController';
import { usePastedSecret } from '~/util/clipboard';
import { getTrimmedSeedPhraseLength, toPhraseWords } from '~/util/mnemonic';
import { ImportFromSeedSelectorsIDs as IDs } from '../testIds';

/**
 * The first two work as a controlled pair: if the parent does not store the list it receives, the
 * grid keeps showing the old words.
 */
type PhraseStepProps = {
  words: string[];
  onWordsChange: (words: string[]) => void;
  onContinue: () => void;
  onBack: () => void;
};

/** Accepts a typed, pasted or scanned recovery phrase. */
export function PhraseStep({ words, onWordsChange, onContinue, onBack }: PhraseStepProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const [error, setError] = useState<string>();
  const { notePaste, emptyClipboard } = usePastedSecret();
  const canSync = useSelector(selectAddDeviceSyncEnabled);
  // Serves twice: zero disables Continue, and edit takes it as the length before the change.
  const count = getTrimmedSeedPhraseLength(words);

  // Clearing the error here keeps a message about the earlier words from standing beside the new
  // ones.
  function change(changed: string[]): void {
    setError(undefined);
    onWordsChange(changed);
  }

  // With 3 words present, an edit to 4 counts as typing and an edit to 5 as a paste. This works
  // because count still belongs to the words of the last render.
  function edit(edited: string[]): void {
    // A keyboard adds one word at a time, so several at once were pasted.
    if (getTrimmedSeedPhraseLength(edited) > count + 1) notePaste();
    change(edited);
  }

  // A clipboard that cannot be read is treated like one without text, so both end in the same
  // message, and the words already entered stay.
  async function paste(): Promise<void> {
    const pasted = toPhraseWords(await clipboard.read().catch(() => ''));
    if (pasted.length === 0) return setError(strings('import_from_seed.nothing_to_paste'));
    notePaste();
    change(pasted);
  }

  // Rebuilt on each render, so the callback uses the current onWordsChange. A scan is not noted as
  // a paste, since it does not come from the clipboard.
  const scanner = createQRScannerNavDetails({
    initialScreen: QRTabSwitcherScreens.Scanner,
    disableTabber: true,
    origin: RouteNames.ONBOARDING.IMPORT_FROM_SECRET_RECOVERY_PHRASE,
    onScanSuccess: ({ seed }) =>
      seed ? change(toPhraseWords(seed)) : setError(strings('import_from_seed.invalid_qr_code')),
  });

  function goOn(): void {
    // validateSeedPhrase reports its own message through setError. On failure the clipboard is
    // left alone and the user stays on this step.
    if (!validateSeedPhrase(words, setError)) return;
    emptyClipboard();
    onContinue();
  }

  return (
    <Screen
      testID={IDs.CONTAINER_ID}
      onBack={onBack}
      backButtonProps={{ testID: IDs.BACK_BUTTON_ID }}
      headerEndAccessory={
        <Box twClassName="-mr-2 flex-row gap-2">
          <ButtonIcon
            iconName="Paste"
            accessibilityLabel={strings('import_from_seed.paste')}
            onPress={paste}
            testID={IDs.PASTE_BUTTON_ID}
          />
          <ButtonIcon
            iconName="Scan"
            accessibilityLabel={strings('import_from_seed.scan')}
            onPress={() => navigate(...scanner)}
            testID={IDs.QR_CODE_BUTTON_ID}
          />
        </Box>
      }
      footer={
        <NoticeAction
          label={strings('import_from_seed.continue')}
          isDisabled={count === 0}
          onPress={goOn}
          testID={IDs.CONTINUE_BUTTON_ID}
        />
      }
    >
      <PageTitle
        title={strings('import_from_seed.title')}
        description={strings('import_from_seed.description')}
        titleTestID={IDs.SCREEN_TITLE_ID}
      />
      <SrpInputGrid seedPhrase={words} onSeedPhraseChange={edit} error={error} />
      <Box twClassName="grow items-start justify-end pt-6">
        <TextButton
          onPress={() => navigate(...createSeedphraseModalNavDetails())}
          testID={IDs.WHAT_IS_SEEDPHRASE_LINK_ID}
        >
          {strings('recovery_phrase.what_is')}
        </TextButton>
        {canSync ? (
          <TextButton onPress={() => navigate('AddDeviceToWallet')} testID={IDs.IMPORT_FROM_EXTENSION_LINK_ID}>
            {strings('app_settings.add_device.row_title')}
          </TextButton>
        ) : null}
      </Box>
    </Screen>
  );
}
