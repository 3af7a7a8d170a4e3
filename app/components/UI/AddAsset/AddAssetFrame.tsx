import { Screen, type ScreenProps, SegmentedControl } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import { ImportTokenViewSelectorsIDs as ids } from './testIds';

export type AddAssetWay = 'search' | 'custom';

export type AddAssetFrameProps = ScreenProps & { way: AddAssetWay; onChangeWay: (way: AddAssetWay) => void };

/** Common layout of the two ways to add a token. */
export function AddAssetFrame({ way, onChangeWay, children, ...screen }: AddAssetFrameProps) {
  const { goBack } = useNavigation();
  return (
    <Screen {...screen} title={strings('wallet.add_token')} onBack={goBack}>
      <SegmentedControl
        size="lg"
        value={way}
        onChange={(chosen) => onChangeWay(chosen as AddAssetWay)}
        options={[
          { value: 'search', label: strings('add_asset.search_token'), testID: ids.SEARCH_TAB },
          { value: 'custom', label: strings('add_asset.custom_token'), testID: ids.CUSTOM_TAB },
        ]}
        twClassName={screen.hasGutter === false ? 'mx-6 mb-6' : 'mb-6'}
      />
      {children}
    </Screen>
  );
}
