/*
 * Draws the full-screen list of DeFi positions under a network filter. One call of the positions
 * hook feeds both the warning and the list, which takes the whole view as its props. The screen
 * itself doesn't scroll, because the list does.
 */
import { BannerAlert, Screen, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { BaseControlBar } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { DeFiPositionsList } from './list/DeFiPositionsList';
import { DeFiTestIds } from './testIds';
import { useDeFiPositions } from './useDeFiPositions';

export function DeFiFullView() {
  const tw = useTailwind();
  const { goBack } = useNavigation<NavigationReference>();
  // The warning needs both a failed last request and rows to show. Without rows, the list's empty
  // state reports the failure instead.
  const view = useDeFiPositions();
  return (
    <Screen
      title={strings('homepage.sections.defi')}
      onBack={goBack}
      isScrollable={false}
      hasGutter={false}
      testID={DeFiTestIds.FULL_VIEW}
    >
      <View style={tw('-mt-3 gap-3 px-6')}>
        <DeFiPositionsControlBar />
        {view.isOld && view.protocols.length > 0 ? (
          <BannerAlert severity="warning" description={strings('defi_positions.old')} />
        ) : null}
      </View>
      <DeFiPositionsList {...view} />
    </Screen>
  );
}

export function DeFiPositionsControlBar() {
  return (
    <BaseControlBar networkFilterTestId={DeFiTestIds.NETWORK_FILTER} customWrapper="none" isDisabled={false} hideSort />
  );
}
