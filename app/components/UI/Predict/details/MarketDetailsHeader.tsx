import { ButtonIcon, HeaderStandard, Skeleton, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PredictPicture } from '../parts/PredictPicture';
import { PredictMarketDetailsSelectorsIDs as ids } from '../testIds';

export const PREDICT_DETAILS_HEADER_SKELETON = 'predict-details-header-skeleton';
export const PREDICT_DETAILS_HEADER_SKELETON_TEST_IDS = {
  BACK_BUTTON: '-back-button',
  TITLE: '-title',
  SHARE: '-share',
} as const;

type BarProps = { onBack: () => void; onShare?: () => void };

export function MarketDetailsBar({ onBack, onShare }: BarProps) {
  return (
    <HeaderStandard
      onBack={onBack}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      endAccessory={
        onShare ? (
          <ButtonIcon
            iconName="Share"
            accessibilityLabel={strings('predict.market_details.share')}
            onPress={onShare}
            testID={ids.SHARE_BUTTON}
          />
        ) : null
      }
    />
  );
}

/** The market's question and picture. */
export function MarketDetailsHeader({
  title,
  image,
  hasPicture = true,
}: {
  title: string;
  image?: string;
  hasPicture?: boolean;
}) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-start gap-4')}>
      <Text variant={TextVariant.PageHeading} accessibilityRole="header" style={tw('flex-1')}>
        {title}
      </Text>
      {hasPicture ? <PredictPicture image={image} size={56} /> : null}
    </View>
  );
}

/** The placeholder of the title. */
export function DetailsHeaderPlaceholder({ testID = PREDICT_DETAILS_HEADER_SKELETON }: { testID?: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-start gap-4')} testID={testID}>
      <View style={tw('flex-1')}>
        <Skeleton height={36} testID={testID + PREDICT_DETAILS_HEADER_SKELETON_TEST_IDS.TITLE} />
      </View>
      <Skeleton width={56} height={56} twClassName="rounded-full" />
    </View>
  );
}
