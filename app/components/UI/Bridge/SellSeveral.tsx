import { LARGEST_SCALE_IN_BAR, TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectBatchSellEnabled } from '~/selectors/featureFlagController';
import { BridgeViewSelectorsIDs } from './testIds';

/** A link from the swap of one token to the sale of several. */
export function SellSeveral() {
  const { navigate } = useNavigation<NavigationReference>();
  if (!useSelector(selectBatchSellEnabled)) return null;
  return (
    <TextButton
      textProps={{ maxFontSizeMultiplier: LARGEST_SCALE_IN_BAR }}
      onPress={() => navigate(RouteNames.BRIDGE.BATCH_SELL_TOKEN_SELECT)}
      testID={BridgeViewSelectorsIDs.SELL_SEVERAL}
    >
      {strings('batch_sell.title')}
    </TextButton>
  );
}
