/*
 * Shows the preference for test networks as a switch, and provides the check that tells such
 * networks apart in a list. The switch keeps no state of its own: it writes to the preferences
 * controller and shows what the selector reads back.
 */
import { ListItem, Switch } from '@nembra/design-system';
import { getHexEvmChainId } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import { isTestNet } from '~/util/networks';
import { NetworkListModalSelectorsIDs } from '../testIds';
import type { ProcessedNetwork } from './useNetworksByNamespace';

export function TestNetworksSwitch() {
  const label = strings('networks.show_test_networks');
  return (
    <ListItem
      variant="one-line"
      title={label}
      endAccessory={
        <Switch
          testID={NetworkListModalSelectorsIDs.TEST_NET_TOGGLE}
          accessibilityLabel={label}
          isOn={useSelector(selectShowTestNetworks)}
          onValueChange={(isOn) => EngineHolder.context.PreferencesController.setShowTestNetworks(isOn)}
        />
      }
    />
  );
}

/**
 * The fallback is for networks without a hex chain id, since isTestNet is given a string in either
 * case.
 */
export const isTestNetwork = ({ caipChainId }: ProcessedNetwork) => isTestNet(getHexEvmChainId(caipChainId) ?? '');
