import { Screen } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import { BridgeMarketView } from './market/BridgeMarketView';
import { BridgeViewSelectorsIDs } from './testIds';
import { useBridgeInputs } from './useBridgeInputs';

/** Trades one token for another, on one chain or between two. */
export function BridgeView() {
  const { goBack } = useNavigation();
  useBridgeInputs();
  return (
    <Screen
      testID={BridgeViewSelectorsIDs.CONTAINER}
      title={strings('bridge.title')}
      onBack={goBack}
      isScrollable={false}
      hasGutter={false}
    >
      <BridgeMarketView />
    </Screen>
  );
}
