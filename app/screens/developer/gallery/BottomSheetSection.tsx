/*
 * Puts a network fee sheet over the confirmation screen. Its header and rows share one close
 * handler that goes through the sheet's ref, while onBack is handed only to the screen beneath.
 * The fee choice is fixed at Normal.
 */
import {
  BottomSheet,
  BottomSheetHeader,
  type BottomSheetRef,
  Box,
  ListItem,
  SectionDivider,
  toast,
} from '@nembra/design-system';
import { useRef } from 'react';
import { ScreenSection } from './ScreenSection';

export function BottomSheetSection({ onBack }: { onBack: () => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  // The toast is passed as a callback to the sheet's close method instead of being raised at once.
  // With no sheet mounted, the call does nothing.
  const close = () => sheet.current?.onCloseBottomSheet(() => toast({ title: 'The sheet has closed' }));
  return (
    <>
      <ScreenSection onBack={onBack} />
      <BottomSheet ref={sheet} accessibilityLabel="Network fee">
        <BottomSheetHeader onClose={close}>Network fee</BottomSheetHeader>
        <Box paddingHorizontal={6}>
          <ListItem title="Slow" description="about 45 sec" value="$0.27" isSelected={false} onPress={close} />
          <ListItem title="Normal" description="about 12 sec" value="$0.41" isSelected onPress={close} />
          <ListItem title="Fast" description="about 6 sec" value="$0.68" isSelected={false} onPress={close} />
          <SectionDivider marginVertical={2} />
          <ListItem title="Custom fee" onPress={close} />
        </Box>
      </BottomSheet>
    </>
  );
}
