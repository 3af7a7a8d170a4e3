import { Text, TextButton, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

export function ErrorState({ onRetry }: { onRetry: () => void }) {
  const tw = useTailwind();
  return (
    <View style={tw('items-start gap-1 py-2')}>
      <Text color={TextColor.TextAlternative}>{strings('whats_happening.failed')}</Text>
      <TextButton onPress={onRetry} twClassName="min-h-11">
        {strings('whats_happening.try_again')}
      </TextButton>
    </View>
  );
}
