import { Button, Spinner } from '@nembra/design-system';
import { formatCents, type PredictOutcomeToken } from '@nembra/predict-controller';
import { View } from 'react-native';
import { HeroButton } from '~/component-library/components/Buttons/HeroButton';
import { strings } from '~/locales/i18n';
import { PredictBuyPreviewSelectorsIDs as ids } from './testIds';

type Props = {
  outcomeToken: PredictOutcomeToken;
  sharePrice: number;
  isPlacing: boolean;
  disabled: boolean;
  reducedOpacity: boolean;
  /** The label when the button does something other than placing the bet. */
  otherLabel?: string;
  onPress: () => void;
};

/** Places the bet, or opens what is needed first, such as a deposit. */
export function BuyActionButton({
  outcomeToken,
  sharePrice,
  isPlacing,
  disabled,
  reducedOpacity,
  otherLabel,
  onPress,
}: Props) {
  if (isPlacing) {
    return (
      <Button
        size="lg"
        isFullWidth
        isDisabled
        startAccessory={<Spinner />}
        onPress={onPress}
        testID={ids.PLACE_BET_BUTTON}
      >
        {`${strings('predict.order.placing_prediction')}...`}
      </Button>
    );
  }
  return (
    <View style={reducedOpacity && !disabled && { opacity: 0.5 }}>
      <HeroButton isDisabled={disabled} onPress={onPress} testID={ids.PLACE_BET_BUTTON}>
        {otherLabel ?? `${outcomeToken.title} · ${formatCents(sharePrice)}`}
      </HeroButton>
    </View>
  );
}
