import { type BottomSheetRef, Button, Text, TextButton, TextColor } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { appUpdates } from '~/platform/app-updates';
import { flushPersistence } from '~/store/persistence';
import { flushSlices } from '~/store/persistSlices';
import { AppLogger } from '~/util/logger';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { OTAUpdatesModalSelectorsIDs as ids } from './testIds';

/** Offers to restart the app, so that it uses a downloaded update. */
export function OTAUpdatesModal() {
  const sheet = useRef<BottomSheetRef>(null);
  const [phase, setPhase] = useState<'open' | 'restarting' | 'failed'>('open');

  async function restart(): Promise<void> {
    setPhase('restarting');
    try {
      // The restart stops the app's code at once, so save all unwritten data first.
      await Promise.all([flushPersistence(), flushSlices()]);
      await appUpdates.restart();
    } catch (error) {
      AppLogger.error(error, 'The app could not be restarted for its update');
      setPhase('failed');
    }
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('about.update.ready_title')}
      onClose={useCloseScreen()}
      footer={
        <>
          <Button isFullWidth isLoading={phase === 'restarting'} onPress={restart} testID={ids.RESTART_BUTTON}>
            {strings('about.update.restart')}
          </Button>
          <TextButton twClassName="self-center" onPress={() => sheet.current?.onCloseBottomSheet()}>
            {strings('about.update.not_now')}
          </TextButton>
        </>
      }
    >
      <Text color={TextColor.TextAlternative} accessibilityLiveRegion="polite">
        {strings(phase === 'failed' ? 'about.update.restart_failed' : 'about.update.ready_description')}
      </Text>
    </TitledSheet>
  );
}
