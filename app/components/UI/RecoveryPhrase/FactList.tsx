import { Box, Icon, type IconName, IconSize, Text } from '@nembra/design-system';
import { strings, type TextKey } from '~/locales/i18n';

/** A list of short facts, each with an icon. */
export function FactList({ facts }: { facts: readonly { icon: IconName; text: TextKey }[] }) {
  return (
    <Box gap={5}>
      {facts.map(({ icon, text }) => (
        <Box key={text} twClassName="flex-row gap-4">
          <Icon name={icon} size={IconSize.Lg} />
          <Text twClassName="flex-1">{strings(text)}</Text>
        </Box>
      ))}
    </Box>
  );
}
