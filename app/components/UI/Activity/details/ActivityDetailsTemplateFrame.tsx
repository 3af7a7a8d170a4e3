import { Box, Screen, SectionDivider } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { ActivityDetailsSelectorsIDs } from '../testIds';

type FrameProps = { title: string; hero?: ReactNode; metadata?: ReactNode; details?: ReactNode; footer?: ReactNode };

/** The page of an item: its figure, its facts, what it cost, and the buttons at the foot. */
export function ActivityDetailsTemplateFrame({ title, hero, metadata, details, footer }: FrameProps) {
  const { goBack } = useNavigation();
  return (
    <Screen
      title={title}
      onBack={goBack}
      testID={ActivityDetailsSelectorsIDs.CONTAINER}
      footer={
        <Box gap={3} testID={ActivityDetailsSelectorsIDs.FOOTER}>
          {footer}
        </Box>
      }
    >
      {hero}
      {hero && metadata ? <DetailsDivider /> : null}
      {metadata}
      {details ? <DetailsDivider /> : null}
      {details}
    </Screen>
  );
}

export const DetailsDivider = () => <SectionDivider twClassName="my-3" />;
