import { Button, Screen, Text, TextColor, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

export function DrawingFailed({ onRetry, onBack }: { onRetry: () => void; onBack?: () => void }) {
  return (
    <Screen
      onBack={onBack}
      testID="drawing-failed"
      footer={
        <Button size="lg" isFullWidth onPress={onRetry}>
          {strings('drawing_failed.retry')}
        </Button>
      }
    >
      <Text variant={TextVariant.PageHeading} role="alert">
        {strings('drawing_failed.screen')}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="mt-3">
        {strings('drawing_failed.description')}
      </Text>
    </Screen>
  );
}
