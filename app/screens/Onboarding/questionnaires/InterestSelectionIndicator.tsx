import { Box, Icon, IconColor, IconSize } from '@nembra/design-system';
import { InterestSelectionIndicatorTestIds as IDs } from './testIds';

/** The check mark of an option. Its space is always reserved, so that nothing moves when it appears. */
export function InterestSelectionIndicator({ isSelected }: { isSelected: boolean }) {
  return (
    <Box twClassName="h-6 w-6 items-center justify-center" testID={IDs.CONTAINER}>
      {isSelected ? <Icon name="Check" size={IconSize.Md} color={IconColor.PrimaryDefault} /> : null}
    </Box>
  );
}
