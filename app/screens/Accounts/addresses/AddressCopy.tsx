/*
 * Shows a shortened address beside a button that copies it in full. The two texts come from
 * different helpers applied to the same `address`: `renderShortAddress` makes the one to read,
 * `toFormattedAddress` the one to copy, so the shortened form doesn't reach the clipboard.
 */
import { CopyButton, FontFamily, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';

export function AddressCopy({ address }: { address: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} fontFamily={FontFamily.Mono}>
        {renderShortAddress(address)}
      </Text>
      <View style={tw('p-1')}>
        <CopyButton
          copyText={toFormattedAddress(address)}
          onCopy={ClipboardHelper.setString}
          accessibilityLabel={strings('multichain_accounts.copy_address')}
          size="sm"
        />
      </View>
    </View>
  );
}
