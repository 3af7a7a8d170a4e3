import { Box, Screen, SectionDivider } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { createContext, type ReactNode, useContext } from 'react';
import { ScrollView } from 'react-native';
import { BottomSheetHeader } from '~/component-library/components/BottomSheets/BottomSheetHeader';
import { ActivityDetailsSelectorsIDs, TransactionDetailsModalSelectorsIDs } from '../testIds';

type FrameProps = { title: string; hero?: ReactNode; metadata?: ReactNode; details?: ReactNode; footer?: ReactNode };

/** Closes the sheet that shows the details; undefined if they are a screen. */
export const CloseDetailsSheet = createContext<(() => void) | undefined>(undefined);

/** The layout of an item's page: amount, details, cost, and the buttons at the bottom. */
export function ActivityDetailsTemplateFrame({ title, hero, metadata, details, footer }: FrameProps) {
  const { goBack } = useNavigation();
  const closeSheet = useContext(CloseDetailsSheet);
  const buttons = (
    <Box gap={3} testID={ActivityDetailsSelectorsIDs.FOOTER}>
      {footer}
    </Box>
  );
  const facts = (
    <>
      {hero}
      {hero && metadata ? <DetailsDivider /> : null}
      {metadata}
      {details ? <DetailsDivider /> : null}
      {details}
    </>
  );
  if (closeSheet) {
    return (
      <>
        <BottomSheetHeader
          onClose={closeSheet}
          testID={TransactionDetailsModalSelectorsIDs.TITLE}
          closeButtonProps={{ testID: TransactionDetailsModalSelectorsIDs.CLOSE_ICON }}
        >
          {title}
        </BottomSheetHeader>
        <ScrollView>
          <Box twClassName="px-6">{facts}</Box>
        </ScrollView>
        <Box twClassName="px-6 pt-4">{buttons}</Box>
      </>
    );
  }
  return (
    <Screen title={title} onBack={goBack} testID={ActivityDetailsSelectorsIDs.CONTAINER} footer={buttons}>
      {facts}
    </Screen>
  );
}

export const DetailsDivider = () => <SectionDivider twClassName="my-3" />;
