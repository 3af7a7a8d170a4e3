import type { BridgeToken } from '@nembra/bridge-controller';
import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { BridgeViewMode } from '~/constants/swaps';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { KestlyticsSwapsEventSource } from '~/util/swaps';
import { HighRateAlertModalSelectorsIDs as IDs } from '../testIds';

/** Suggests a swap, which gives a better price if only one token is sold. */
export function HighRateAlertModal() {
  const navigation = useNavigation();
  const { sourceToken, destToken } = useParams<{ sourceToken?: BridgeToken; destToken?: BridgeToken }>();
  const sheet = useRef<BottomSheetRef>(null);
  const openSwap = () =>
    NavigationHolder.navigation?.navigate(
      RouteNames.BRIDGE.ROOT,
      {
        screen: RouteNames.BRIDGE.BRIDGE_VIEW,
        params: {
          sourceToken,
          destToken,
          sourcePage: 'BatchSell',
          bridgeViewMode: BridgeViewMode.Unified,
          location: KestlyticsSwapsEventSource.MainView,
        },
      },
      { pop: true },
    );
  return (
    <TitledSheet
      ref={sheet}
      title={strings('bridge.high_rate_title')}
      goBack={() => goBackIfFocused(navigation)}
      closeButtonProps={{ testID: IDs.CLOSE_BUTTON }}
      testID={IDs.SHEET}
      footer={
        <Button
          isFullWidth
          onPress={() => sheet.current?.onCloseBottomSheet(openSwap)}
          testID={IDs.SWAP_INSTEAD_BUTTON}
        >
          {strings('bridge.swap_instead')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>
        {strings('bridge.high_rate_description', { symbol: sourceToken?.symbol ?? '' })}
      </Text>
    </TitledSheet>
  );
}
