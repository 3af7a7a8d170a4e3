import { Button } from '@nembra/design-system';
import { type CaipChainId, isNonEvmChainId } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { trackBlockExplorerLinkClicked } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { useAnalytics } from '~/util/analytics';
import { findBlockExplorerUrlForChain, getTransactionUrl, hostnameOf } from '~/util/networks';
import { ActivityDetailsSelectorsIDs } from '../testIds';

/** Hidden if the chain has no explorer or the transaction no hash. `isQuiet` is for a place below other buttons. */
export function ActivityDetailsBlockExplorerButton({
  chainId,
  hash,
  isQuiet,
  location = 'activity_details',
  onOpen,
}: {
  chainId: string;
  hash: string | undefined;
  isQuiet?: boolean;
  /** The screen that contains the button, for analytics. */
  location?: string;
  onOpen?(url: string): void;
}) {
  const { navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const page = useActivityBlockExplorer(chainId, hash);
  if (!page) return null;
  const text = strings('activity_details.view_on_block_explorer');
  return (
    <Button
      variant={isQuiet ? 'tertiary' : 'secondary'}
      size="lg"
      isFullWidth
      endIconName="Export"
      testID={ActivityDetailsSelectorsIDs.BLOCK_EXPLORER_BUTTON}
      onPress={() => {
        trackBlockExplorerLinkClicked(trackEvent, createEventBuilder, {
          location,
          text,
          url: page.url,
        });
        navigate(...createWebviewNavDetails(page));
        onOpen?.(page.url);
      }}
    >
      {text}
    </Button>
  );
}

function useActivityBlockExplorer(chainId: string, hash: string | undefined) {
  const explorer = findBlockExplorerUrlForChain(chainId, useSelector(selectEvmNetworkConfigurationsByChainId));
  if (!explorer || !hash) return undefined;
  const url = isNonEvmChainId(chainId) ? getTransactionUrl(hash, chainId as CaipChainId) : undefined;
  if (url) return { url, title: hostnameOf(explorer) };
  return { url: `${explorer.replace(/\/+$/, '')}/tx/${encodeURIComponent(hash)}`, title: hostnameOf(explorer) };
}
