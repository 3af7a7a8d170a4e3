import { Button, useTailwind } from '@nembra/design-system';
import type { CaipChainId } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { trackBlockExplorerLinkClicked } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import { useAnalytics } from '~/util/analytics';
import { getAddressUrl, getBlockExplorerName } from '~/util/networks';

/** The wallet keeps only the latest transactions of an account on a chain that is no EVM chain. */
export function FullHistoryLink({ chainId }: { chainId: CaipChainId }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const accounts = useSelector(selectSelectedAccountGroupInternalAccounts);
  const account = accounts.find(({ scopes }) => scopes.includes(chainId));
  const url = account && getAddressUrl(account.address, chainId);
  if (!url) return null;
  const text = `${strings('transactions.view_full_history_on')} ${getBlockExplorerName(url) ?? ''}`.trim();
  return (
    <Button
      variant="tertiary"
      endIconName="Export"
      style={tw('mx-6 mt-4 self-stretch')}
      onPress={() => {
        trackBlockExplorerLinkClicked(trackEvent, createEventBuilder, {
          location: 'multichain_activity_tab',
          text,
          url,
        });
        navigate(...createWebviewNavDetails({ url }));
      }}
    >
      {text}
    </Button>
  );
}
