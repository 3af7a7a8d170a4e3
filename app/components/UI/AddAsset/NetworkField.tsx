import { AvatarNetwork, Icon, IconSize } from '@nembra/design-system';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { strings } from '~/locales/i18n';
import { getNetworkBadgeSource } from '~/util/assets';
import type { ImportNetwork } from './selectImportNetworks';
import { ImportTokenViewSelectorsIDs } from './testIds';

/** The chosen network, or "all networks" when none is chosen. */
export function NetworkField({ network, onPress }: { network?: ImportNetwork<string>; onPress: () => void }) {
  return (
    <FieldButton
      label={strings('asset_details.network')}
      value={network?.name ?? strings('wallet.all_networks')}
      startAccessory={
        network ? (
          <AvatarNetwork size="sm" name={network.name} src={getNetworkBadgeSource(network.chainId)} />
        ) : (
          <Icon name="Global" size={IconSize.Md} />
        )
      }
      onPress={onPress}
      testID={ImportTokenViewSelectorsIDs.NETWORK_BUTTON}
    />
  );
}
