/*
 * Fills a titled sheet with three translated paragraphs on TRX staking and a full-width footer
 * button that closes it.
 */
import { type BottomSheetRef, Button } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { StakingInfoBodyText } from './StakingInfoBodyText';

/** Explains how to stake TRX. */
export function TrxLearnMoreModal() {
  const { goBack } = useNavigation();
  // The footer button closes the sheet through this ref instead of calling goBack itself; while
  // the ref is still null, the optional call does nothing.
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('stake.tron.title')}
      goBack={goBack}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
          {strings('stake.got_it')}
        </Button>
      }
    >
      <StakingInfoBodyText
        texts={[strings('stake.tron.body'), strings('stake.tron.resources'), strings('stake.tron.exit')]}
      />
    </TitledSheet>
  );
}
