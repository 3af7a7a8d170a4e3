/*
 * Shows an account's avatar beside its whole formatted address, split over two lines, with a
 * button that copies it. The same formatted text serves the display, the screen reader label and
 * the clipboard, so the three agree.
 */
import { AvatarAccount, CopyButton, FontFamily, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { toFormattedAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
import { strings } from '~/locales/i18n';
import { selectAvatarAccountType } from '~/selectors/settings';
import { ClipboardHelper } from '~/util/clipboard';

/** An account's avatar and its full address, which can be copied. */
export function AccountInfo({ address }: { address: string }) {
  const tw = useTailwind();
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const whole = toFormattedAddress(address);
  // Rounding up gives the first line the extra character of an odd length: 42 characters split
  // into 21 and 21, 43 into 22 and 21. The line break exists in the displayed text alone, and the
  // label and the copied text stay in one piece.
  const half = Math.ceil(whole.length / 2);
  return (
    <View style={tw('mb-4 flex-row items-center gap-2 rounded-xl bg-section p-4')}>
      <AvatarAccount address={address} variant={variant} />
      <Text
        variant={TextVariant.BodySm}
        fontFamily={FontFamily.Mono}
        accessibilityLabel={whole}
        twClassName="min-w-0 flex-1"
      >
        {`${whole.slice(0, half)}\n${whole.slice(half)}`}
      </Text>
      <CopyButton
        copyText={whole}
        onCopy={ClipboardHelper.setString}
        accessibilityLabel={strings('multichain_accounts.copy_address')}
      />
    </View>
  );
}
