import { Screen, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { LoadNotice } from '~/components/UI/VornProgramme';
import { useVornConfig } from '~/hooks/useVornConfig';
import { strings } from '~/locales/i18n';
import { PromotionLevels } from './PromotionSection';
import { VornPromotionViewTestIds as IDs } from './testIds';

/** The levels that a community can reach, with their benefits. */
export function VornPromotionView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const config = useVornConfig();
  const tiers = config.data?.teamRules.teamTiers;
  return (
    <Screen onBack={goBack} backButtonProps={{ testID: IDs.BACK_BUTTON }} testID={IDs.CONTAINER}>
      <View testID={IDs.HEADER}>
        <PageTitle title={strings('yield.promotion.title')} description={strings('yield.promotion.description')} />
      </View>
      <View style={tw('gap-2 pt-4')} testID={IDs.RULES}>
        <LoadNotice {...config} />
        {tiers ? <PromotionLevels tiers={tiers} /> : null}
        {tiers?.length === 0 ? <Text color={TextColor.TextAlternative}>{strings('yield.promotion.none')}</Text> : null}
      </View>
    </Screen>
  );
}
