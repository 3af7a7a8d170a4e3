/*
 * Gives the feeds a shared look for loading and for failure, with test ids that a caller can
 * replace when it shows them elsewhere.
 */
import { Button, ButtonVariant, Skeleton, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PredictFeedScreenTestIds as feedIds } from './testIds';

type Ids = { testID?: string; retryTestID?: string };

export function FeedLoading({ testID = feedIds.LOADING }: Ids) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-3')} testID={testID}>
      <Skeleton height={160} />
      <Skeleton height={160} />
    </View>
  );
}

/**
 * The retry callback is called without the press event, and its result is dropped, so functions
 * returning a promise, such as a query's refetch, can be passed directly.
 */
export function FeedError({
  onRetry,
  testID = feedIds.ERROR,
  retryTestID = feedIds.RETRY,
}: Ids & { onRetry: () => unknown }) {
  const tw = useTailwind();
  return (
    <View style={tw('items-center gap-2 py-8')} testID={testID}>
      <Text variant={TextVariant.BodyMd} style={tw('text-center')}>
        {strings('predict.next.failed')}
      </Text>
      <Button variant={ButtonVariant.Tertiary} onPress={() => void onRetry()} testID={retryTestID}>
        {strings('predict.next.retry')}
      </Button>
    </View>
  );
}
