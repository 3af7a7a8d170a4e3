import { BottomSheetHeader, type BottomSheetRef, Box, Button, Text, TextColor } from '@nembra/design-system';
import { useRef } from 'react';
import { BottomSheet } from '~/component-library/components/BottomSheets/BottomSheet';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import { FactList } from './FactList';

export const createSeedphraseModalNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.SEEDPHRASE_MODAL,
);

const FACTS = [
  { icon: 'Key', text: 'recovery_phrase.fact_opens' },
  { icon: 'Edit', text: 'recovery_phrase.fact_paper' },
  { icon: 'SecurityCross', text: 'recovery_phrase.fact_never_share' },
] as const;

/** Explains what a recovery phrase is. */
export function SeedphraseModal() {
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet();
  const title = strings('recovery_phrase.what_is');
  return (
    <BottomSheet isScrollable ref={sheet} accessibilityLabel={title}>
      <BottomSheetHeader onClose={close}>{title}</BottomSheetHeader>
      <Box twClassName="gap-5 px-6 pt-2">
        <Text color={TextColor.TextAlternative}>{strings('recovery_phrase.explanation')}</Text>
        <FactList facts={FACTS} />
        <Button isFullWidth twClassName="mt-3" onPress={close}>
          {strings('recovery_phrase.got_it')}
        </Button>
      </Box>
    </BottomSheet>
  );
}
