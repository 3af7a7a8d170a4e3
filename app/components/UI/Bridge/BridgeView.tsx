import { Screen, TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectBatchSellEnabled } from '~/selectors/featureFlagController';
import { BridgeMarketView } from './market/BridgeMarketView';
import { BridgeViewSelectorsIDs } from './testIds';
import { useBridgeInputs } from './useBridgeInputs';

/** Trades one token for another, on one chain or between two. */
export function BridgeView() {
  const { goBack } = useNavigation();
  const isBatchSellOffered = useSelector(selectBatchSellEnabled);
  useBridgeInputs();
  return (
    <Screen
      testID={BridgeViewSelectorsIDs.CONTAINER}
      title={strings('bridge.title')}
      onBack={goBack}
      headerEndAccessory={isBatchSellOffered ? <SellSeveral /> : undefined}
      isScrollable={false}
      hasGutter={false}
    >
      <BridgeMarketView />
    </Screen>
  );
}

function SellSeveral() {
  const { navigate } = useNavigation<NavigationReference>();
  return (
    <TextButton
      onPress={() => navigate(RouteNames.BRIDGE.BATCH_SELL_TOKEN_SELECT)}
      testID={BridgeViewSelectorsIDs.SELL_SEVERAL}
    >
      {strings('batch_sell.title')}
    </TextButton>
  );
}
