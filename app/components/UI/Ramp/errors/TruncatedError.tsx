import { Text, TextButton, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useRampNavigation } from '../flowNavigation';

const { MODALS } = RouteNames.RAMP;

type TruncatedErrorProps = {
  error: string;
  providerName?: string;
  providerSupportUrl?: string;
  /** Offers to choose another provider. */
  showChangeProvider?: boolean;
  amount?: number;
};

/** An error in one line, with a link to the full text or to the choice of another provider. */
export function TruncatedError({ error, showChangeProvider, amount, ...provider }: TruncatedErrorProps) {
  const tw = useTailwind();
  const { navigate } = useRampNavigation();
  const openDetails = () =>
    navigate(MODALS.ID, { screen: MODALS.ERROR_DETAILS, params: { errorMessage: error, ...provider } });
  const openProviders = () => navigate(MODALS.ID, { screen: MODALS.PROVIDER_SELECTION, params: { amount } });
  return (
    <View accessibilityRole="alert" style={tw('flex-row flex-wrap items-center justify-center gap-x-2')}>
      <Text
        variant={TextVariant.BodySm}
        color={TextColor.ErrorDefault}
        numberOfLines={2}
        twClassName="shrink text-center"
      >
        {error}
      </Text>
      <TextButton
        textProps={{ variant: TextVariant.BodySm }}
        onPress={showChangeProvider ? openProviders : openDetails}
      >
        {strings(showChangeProvider ? 'fiat_on_ramp.change_provider' : 'fiat_on_ramp.error_details')}
      </TextButton>
    </View>
  );
}
