import { Button, useTailwind } from '@nembra/design-system';
import { type CaipChainId, isNonEvmChainId } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { RPC } from '~/constants/network';
import { trackBlockExplorerLinkClicked } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import {
  selectSelectedAccountGroupEvmInternalAccount,
  selectSelectedAccountGroupInternalAccounts,
} from '~/selectors/accountTreeController';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { useAnalytics } from '~/util/analytics';
import {
  findBlockExplorerUrlForChain,
  getAddressUrl,
  getBlockExplorerAddressUrl,
  getBlockExplorerName,
} from '~/util/networks';

/** Opens the account's page in the explorer, because the wallet may not have its complete history. */
export function FullHistoryLink({ chainId }: { chainId: CaipChainId }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const isOther = isNonEvmChainId(chainId);
  const accounts = useSelector(selectSelectedAccountGroupInternalAccounts);
  const evmAccount = useSelector(selectSelectedAccountGroupEvmInternalAccount);
  const explorer = findBlockExplorerUrlForChain(chainId, useSelector(selectEvmNetworkConfigurationsByChainId));
  const account = isOther ? accounts.find(({ scopes }) => scopes.includes(chainId)) : evmAccount;
  const url =
    account &&
    (isOther
      ? getAddressUrl(account.address, chainId)
      : getBlockExplorerAddressUrl(RPC, account.address, explorer).url);
  if (!url) return null;
  const text = `${strings('transactions.view_full_history_on')} ${getBlockExplorerName(url) ?? ''}`.trim();
  return (
    <Button
      variant="tertiary"
      endIconName="Export"
      style={tw('mx-6 mt-4 self-stretch')}
      onPress={() => {
        trackBlockExplorerLinkClicked(trackEvent, createEventBuilder, {
          location: isOther ? 'multichain_activity_tab' : 'activity_tab',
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
