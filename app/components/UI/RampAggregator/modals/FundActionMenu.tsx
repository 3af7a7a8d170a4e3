import { ActionListItem, type BottomSheetRef } from '@nembra/design-system';
import { formatAddressToAssetId } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { goToBuy, goToSell } from '~/components/UI/Ramp';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { openReceive } from '~/screens/Accounts';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';

export type FundActionMenuParams = {
  /** Replaces the usual purchase. */
  onBuy?(): void;
  /** The asset to buy or sell. */
  asset?: { address: string; chainId?: string };
};

export function FundActionMenu() {
  const navigation = useNavigation();
  const { onBuy, asset } = useParams<FundActionMenuParams>();
  const sheet = useRef<BottomSheetRef>(null);
  const assetId = asset && formatAddressToAssetId(asset.address, asset.chainId);
  const intent = assetId ? { assetId } : undefined;
  const actions = [
    {
      id: 'buy',
      icon: 'Add',
      run: onBuy ?? (() => void goToBuy(intent, { surface: RAMPS_BUY_CUF_SURFACE.FUND_MENU })),
    },
    { id: 'sell', icon: 'Minus', run: () => void goToSell(intent) },
    {
      id: 'receive',
      icon: 'Received',
      run: () => {
        const navigate = NavigationHolder.navigation?.navigate;
        if (navigate) openReceive(navigate, ReduxService.store.getState());
      },
    },
  ] as const;
  return (
    <TitledSheet
      ref={sheet}
      title={strings('fiat_on_ramp_aggregator.fund_menu.title')}
      goBack={() => goBackIfFocused(navigation)}
    >
      {actions.map(({ id, icon, run }) => (
        <ActionListItem
          key={id}
          iconName={icon}
          label={strings(`fiat_on_ramp_aggregator.fund_menu.${id}.label`)}
          description={strings(`fiat_on_ramp_aggregator.fund_menu.${id}.description`)}
          onPress={() => sheet.current?.onCloseBottomSheet(run)}
        />
      ))}
    </TitledSheet>
  );
}
