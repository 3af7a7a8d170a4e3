import { FontWeight, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useVaultApy } from '../queries/useVaultApy';
import { MoneyHowItWorksTestIds as ids } from '../testIds';
import { MoneySectionHeader } from './MoneySectionHeader';

export function MoneyHowItWorks() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { apyText } = useVaultApy();
  return (
    <View testID={ids.CONTAINER}>
      <MoneySectionHeader
        title={strings('money.how_it_works.title')}
        onPress={() => navigate(RouteNames.MONEY.HOW_IT_WORKS)}
      />
      <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION}>
        {strings('money.how_it_works.description')}
      </Text>
      {apyText ? (
        <View style={tw('flex-row flex-wrap gap-x-1 pt-2')}>
          <Text color={TextColor.TextAlternative}>{strings('money.how_it_works.description_apy')}</Text>
          <Text fontWeight={FontWeight.Medium} color={TextColor.SuccessDefault} testID={ids.APY}>
            {strings('money.apy', { apy: apyText })}
          </Text>
        </View>
      ) : null}
    </View>
  );
}
