import { CHAIN_IDS } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { WarningAlert } from '~/components/UI/WarningAlert';
import { DEPRECATED_NETWORKS } from '~/constants/network';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectChainId } from '~/selectors/networkController';
import { openInMain } from '~/util/navigation/openInMain';

/** Warns while the selected network is a test network that has been shut down. */
export function DeprecatedNetworkAlert() {
  const navigation = useNavigation<NavigationReference>();
  const chainId = useSelector(selectChainId);
  const [isOpen, setIsOpen] = useState(true);
  if (!isOpen || !DEPRECATED_NETWORKS.some((deprecated) => deprecated === chainId)) return null;

  const isMumbai = chainId === CHAIN_IDS.MUMBAI;
  const learnMore = () => openInMain(navigation, { screen: RouteNames.MODAL.DEPRECATED_NETWORK });
  return (
    <WarningAlert
      text={strings(isMumbai ? 'networks.network_deprecated_title' : 'networks.deprecated_goerli')}
      dismissAlert={() => setIsOpen(false)}
      onPressLearnMore={isMumbai ? undefined : learnMore}
      // Shown at the top, because the tabs and the screen's main button are at the bottom.
      precedentAlert
    />
  );
}
