import { Skeleton, Text, TextColor, TextVariant } from '@nembra/design-system';
import { BatchSellReviewSelectorsIDs } from '../testIds';

export function TotalReceivedValue({
  totalReceived,
  isLoading,
}: {
  totalReceived: { formattedFiat: string };
  isLoading: boolean;
}) {
  if (isLoading) {
    return (
      <Skeleton
        height={56}
        width={200}
        twClassName="rounded-xl"
        testID={BatchSellReviewSelectorsIDs.TOTAL_RECEIVED_SKELETON}
      />
    );
  }
  return (
    <Text variant={TextVariant.DisplayLg} color={TextColor.SuccessDefault}>
      {totalReceived.formattedFiat}
    </Text>
  );
}
