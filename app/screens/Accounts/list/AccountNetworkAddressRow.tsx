import { CopyButton, FontFamily, Text, TextColor, TextVariant } from '@nembra/design-system';
import { getHexEvmChainId, renderShortAddress, toEvmCaipChainId, toFormattedAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectInternalAccountByAccountGroupAndScope } from '~/selectors/accountTreeController';
import { ClipboardHelper } from '~/util/clipboard';
import { AccountCellIds } from '../testIds';

type GroupOnChain = { accountGroupId: string; chainId: string };

/** The shortened address of a group on one chain; renders nothing if the group has no account there. */
export function AccountNetworkAddressRow(props: GroupOnChain) {
  const address = useAddress(props);
  if (!address) return null;
  return (
    <Text
      testID={AccountCellIds.ADDRESS}
      variant={TextVariant.BodySm}
      color={TextColor.TextAlternative}
      fontFamily={FontFamily.Mono}
      numberOfLines={1}
    >
      {renderShortAddress(address)}
    </Text>
  );
}

/** Copies the full address of the group on one chain. */
export function AccountAddressCopyButton(props: GroupOnChain) {
  const address = useAddress(props);
  if (!address) return null;
  return (
    <CopyButton
      copyText={toFormattedAddress(address)}
      onCopy={ClipboardHelper.setString}
      size="sm"
      accessibilityLabel={strings('multichain_accounts.copy_address')}
      testID={AccountCellIds.COPY_ADDRESS}
    />
  );
}

function useAddress({ accountGroupId, chainId }: GroupOnChain): string | undefined {
  const findAccount = useSelector(selectInternalAccountByAccountGroupAndScope);
  const evmChainId = getHexEvmChainId(chainId);
  return findAccount(evmChainId ? toEvmCaipChainId(evmChainId) : chainId, accountGroupId)?.address;
}
