/*
 * Steps through the unseen announcements in a bottom sheet and marks each as seen when it appears.
 * The list is fixed on mount, `index` selects the slide, and the footer button either advances or
 * closes the sheet.
 */
import { type BottomSheetRef, Button, ButtonSize } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { markVornAnnouncementVersionSeen } from '~/util/vorn/announcements';
import { Announcement } from './Announcement';
import { VornAnnouncementsSelectorsIDs as IDs } from './testIds';
import { useVornAnnouncements } from './useVornAnnouncements';

/** Shows new announcements one after the other. Each is shown only once. */
export function VornAnnouncements() {
  const { goBack } = useNavigation();
  const queryClient = useQueryClient();
  const sheet = useRef<BottomSheetRef>(null);
  // Keep the initial list: announcements that are marked as seen meanwhile stay on the sheet.
  const { unseen } = useVornAnnouncements();
  // Later values of `unseen` are ignored, so the list must be loaded before the sheet mounts. If
  // items dropped out while reading, `index` would point at the wrong slide.
  const [slides] = useState(unseen);
  const [index, setIndex] = useState(0);
  const slide = slides[index];
  const version = slide?.version;

  // Invalidating the seen query lets other users of `useVornAnnouncements` drop this version. A
  // failed write is ignored and the slide stays usable.
  useEffect(() => {
    if (!version) return;
    markVornAnnouncementVersionSeen(version)
      .then(() => queryClient.invalidateQueries({ queryKey: ['vorn', 'seen-announcements'] }))
      .catch(() => undefined);
  }, [version, queryClient]);

  // With three slides, index 2 is the last. An empty list gives 0 >= -1, so the button closes the
  // sheet.
  const isLast = index >= slides.length - 1;
  const proceed = () => (isLast ? sheet.current?.onCloseBottomSheet() : setIndex(index + 1));
  return (
    <TitledSheet
      ref={sheet}
      goBack={goBack}
      title={strings('vorn_announcements.new')}
      testID={IDs.SHEET}
      footer={
        <Button size={ButtonSize.Lg} isFullWidth onPress={proceed} testID={IDs.NEXT}>
          {strings(isLast ? 'vorn_announcements.done' : 'vorn_announcements.next')}
        </Button>
      }
    >
      {slide ? <Announcement key={slide.version} announcement={slide} /> : null}
    </TitledSheet>
  );
}
