import { Box, Text, TextColor, TextVariant } from '@nembra/design-system';

export type PageTitleProps = {
  title: string;
  description?: string;
  titleTestID?: string;
  descriptionTestID?: string;
};

export function PageTitle({ title, description, titleTestID, descriptionTestID }: PageTitleProps) {
  return (
    <Box twClassName="mb-8 gap-2">
      <Text variant={TextVariant.PageHeading} accessibilityRole="header" testID={titleTestID}>
        {title}
      </Text>
      {description ? (
        <Text color={TextColor.TextAlternative} testID={descriptionTestID}>
          {description}
        </Text>
      ) : null}
    </Box>
  );
}
