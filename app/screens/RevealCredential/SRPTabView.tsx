import { Box, QrCode, TextButton } from '@nembra/design-system';
import { useState } from 'react';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { SeedPhraseConcealer, SeedPhraseDisplay } from '~/components/UI/RecoveryPhrase';
import { strings } from '~/locales/i18n';
import { SPACE_CHAR } from '~/util/mnemonic';
import { RevealSeedViewSelectorsIDs as IDs } from './testIds';

export type SRPTabViewProps = {
  clipboardPrivateCredential: string;
  showSeedPhrase: boolean;
  /** Shows or hides the phrase. */
  onRevealSeedPhrase: () => void;
  onCopyToClipboard: () => void;
  onTabChange: (index: number) => void;
};

/** A recovery phrase as words or as a QR code. Neither is drawn before the user asks to see it. */
export function SRPTabView(props: SRPTabViewProps) {
  const { clipboardPrivateCredential: phrase, showSeedPhrase, onRevealSeedPhrase, onCopyToClipboard } = props;
  const [activeIndex, setActiveIndex] = useState(0);
  const tabs = [
    { key: 'text', label: strings('reveal_credential.text') },
    { key: 'qr-code', label: strings('reveal_credential.qr_code') },
  ];
  const changeTab = (index: number) => {
    if (index === activeIndex) return;
    setActiveIndex(index);
    props.onTabChange(index);
  };

  const revealed =
    activeIndex === 0 ? (
      <SeedPhraseDisplay words={phrase.split(SPACE_CHAR)} wordTestID={IDs.WORD} />
    ) : (
      <QrCode
        value={phrase}
        accessibilityLabel={strings('reveal_credential.qr_code_label')}
        testID={IDs.REVEAL_CREDENTIAL_QR_CODE_IMAGE_ID}
      />
    );
  return (
    <Box gap={6}>
      <Box twClassName="-mx-6">
        <TabsBar tabs={tabs} activeIndex={activeIndex} onTabPress={changeTab} />
      </Box>
      <Box testID={activeIndex === 0 ? IDs.TAB_SCROLL_VIEW_TEXT : IDs.TAB_SCROLL_VIEW_QR_CODE}>
        {showSeedPhrase ? (
          revealed
        ) : (
          <SeedPhraseConcealer onReveal={onRevealSeedPhrase} testID={IDs.REVEAL_CREDENTIAL_BUTTON_ID} />
        )}
      </Box>
      {showSeedPhrase ? (
        <Box twClassName="flex-row flex-wrap justify-between gap-4">
          <TextButton startIconName="EyeSlash" onPress={onRevealSeedPhrase}>
            {strings('recovery_phrase.hide_words')}
          </TextButton>
          <TextButton
            startIconName="Copy"
            onPress={onCopyToClipboard}
            testID={IDs.REVEAL_CREDENTIAL_COPY_TO_CLIPBOARD_BUTTON}
          >
            {strings('reveal_credential.copy_to_clipboard')}
          </TextButton>
        </Box>
      ) : null}
    </Box>
  );
}
