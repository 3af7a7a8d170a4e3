import { CopyButton, FontFamily, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { getHexEvmChainId, renderShortAddress, toEvmCaipChainId, toFormattedAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectInternalAccountByAccountGroupAndScope } from '~/selectors/accountTreeController';
import { ClipboardHelper } from '~/util/clipboard';
import { AccountCellIds } from '../testIds';

/** The short address of a group on one chain, with a way to copy it whole; nothing where the group has no account. */
export function AccountNetworkAddressRow({ accountGroupId, chainId }: { accountGroupId: string; chainId: string }) {
  const tw = useTailwind();
  const findAccount = useSelector(selectInternalAccountByAccountGroupAndScope);
  const evmChainId = getHexEvmChainId(chainId);
  const address = findAccount(evmChainId ? toEvmCaipChainId(evmChainId) : chainId, accountGroupId)?.address;
  if (!address) return null;

  return (
    <View style={tw('flex-row items-center gap-1')} pointerEvents="box-none">
      <View pointerEvents="none" style={tw('shrink')}>
        <Text
          testID={AccountCellIds.ADDRESS}
          variant={TextVariant.BodySm}
          color={TextColor.TextAlternative}
          fontFamily={FontFamily.Mono}
          numberOfLines={1}
        >
          {renderShortAddress(address)}
        </Text>
      </View>
      <CopyButton
        copyText={toFormattedAddress(address)}
        onCopy={ClipboardHelper.setString}
        size="sm"
        accessibilityLabel={strings('multichain_accounts.copy_address')}
        testID={AccountCellIds.COPY_ADDRESS}
      />
    </View>
  );
}
