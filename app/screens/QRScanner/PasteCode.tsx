import { Input, Screen, Text, TextButton, TextColor } from '@nembra/design-system';
import { useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { strings, type TextKey } from '~/locales/i18n';
import { camera } from '~/platform/camera';
import { clipboard } from '~/platform/clipboard';
import { AppLogger } from '~/util/logger';
import { TabSwitchRoom } from './TabSwitch';
import { QRScannerSelectorsIDs } from './testIds';
import type { CameraStatus } from './useCameraAccess';

type Reason = Exclude<CameraStatus, 'granted' | 'asking'>;
type Words = { title: TextKey; description: TextKey; action?: TextKey };

const NOT_ALLOWED: Words = { title: 'qr_scanner.denied_title', description: 'qr_scanner.denied_description' };
const WORDS: Record<Reason, Words> = {
  absent: { title: 'qr_scanner.absent_title', description: 'qr_scanner.absent_description' },
  denied: { ...NOT_ALLOWED, action: 'qr_scanner.allow' },
  blocked: { ...NOT_ALLOWED, action: 'qr_scanner.open_settings' },
  failed: {
    title: 'qr_scanner.failed_title',
    description: 'qr_scanner.failed_description',
    action: 'qr_scanner.try_again',
  },
};

type PasteCodeProps = {
  reason: Reason;
  hasTabs?: boolean;
  /** What is wrong with the last text that was submitted. */
  hint?: string;
  actionTestID?: string;
  onAskAgain(): void;
  onCode(text: string): void;
  onClose(): void;
};

/** Explains why the camera is not scanning, and lets the user paste the code's text instead. */
export function PasteCode({ reason, hasTabs, hint, actionTestID, onAskAgain, onCode, onClose }: PasteCodeProps) {
  const [text, setText] = useState('');
  const { title, description, action } = WORDS[reason];
  const isEmpty = text.trim() === '';
  const submit = () => isEmpty || onCode(text);
  const paste = () => clipboard.read().then(setText, (error) => AppLogger.error(error, 'Nothing could be pasted'));
  const openSettings = () =>
    camera.openSettings().catch((error) => AppLogger.error(error, "The phone's settings could not be opened"));

  return (
    <Screen
      testID={QRScannerSelectorsIDs.CONTAINER}
      onClose={onClose}
      footer={
        <>
          {action ? (
            <NoticeAction
              label={strings(action)}
              variant="secondary"
              testID={actionTestID}
              onPress={reason === 'blocked' ? openSettings : onAskAgain}
            />
          ) : null}
          <NoticeAction
            label={strings('qr_scanner.use')}
            isDisabled={isEmpty}
            onPress={submit}
            testID={QRScannerSelectorsIDs.CONTINUE_BUTTON}
          />
        </>
      }
    >
      {hasTabs ? <TabSwitchRoom /> : null}
      <PageTitle title={strings(title)} description={strings(description)} />
      <Input
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
        placeholder={strings('qr_scanner.field')}
        accessibilityLabel={strings('qr_scanner.field')}
        // The text could be a recovery phrase, so neither the keyboard nor the browser may store it.
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect={false}
        spellCheck={false}
        importantForAutofill="no"
        keyboardType="visible-password"
        endAccessory={<TextButton onPress={paste}>{strings('qr_scanner.paste')}</TextButton>}
        testID={QRScannerSelectorsIDs.PASTE_FIELD}
      />
      {hint ? (
        <Text accessibilityRole="alert" color={TextColor.TextAlternative} twClassName="pt-3">
          {hint}
        </Text>
      ) : null}
    </Screen>
  );
}
