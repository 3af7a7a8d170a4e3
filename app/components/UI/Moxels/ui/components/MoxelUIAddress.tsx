/*
 * Shows an address as an avatar with a name or the address itself beside it. Both components first
 * pass what they get through readAddress, which separates a chain-qualified account ID from its
 * chain. The avatar's seed comes from the store, and the user's own name replaces the address only
 * when the caller asks for it.
 */
import {
  AvatarAccount,
  type AvatarBaseSize,
  FontFamily,
  Text,
  type TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import {
  getHexEvmChainId,
  isCaipAccountId,
  parseCaipAccountId,
  renderFullAddress,
  renderShortAddress,
} from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useDisplayName } from '~/screens/Confirmations';
import { selectIconSeedAddress } from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { toForeignText } from '../fitContent';

/** Splits an address that a Moxel gives, with or without its chain. */
function readAddress(address: string): { address: string; chainId?: string } {
  // An ID such as "eip155:1:0xab" is split into its address and its chain. Anything else counts as
  // a bare address without a chain, and is limited to 200 because its length is up to the Moxel.
  return isCaipAccountId(address) ? parseCaipAccountId(address) : { address: toForeignText(address, 200) };
}

export function MoxelUIAvatar({ address, size = 'sm' }: { address: string; size?: AvatarBaseSize }) {
  const variant = useSelector(selectAvatarAccountType);
  const seed = useSelector(selectIconSeedAddress(readAddress(address).address));
  return <AvatarAccount address={seed} size={size} variant={variant} />;
}

export type MoxelUIAddressProps = {
  address: string;
  avatarSize?: AvatarBaseSize;
  /**
   * Has no effect while a name is shown.
   */
  truncate?: boolean;
  /** Shows the user's own name for the address, if there is one. */
  displayName?: boolean;
  avatar?: boolean;
  color?: TextColor;
};

export function MoxelUIAddress({
  address: given,
  avatarSize,
  truncate = true,
  displayName,
  avatar = true,
  color,
}: MoxelUIAddressProps) {
  const tw = useTailwind();
  const { address, chainId } = readAddress(given);
  // The hook must run on every render, even when no name is wanted; the next line then drops its
  // result.
  const { name } = useDisplayName(address, getHexEvmChainId(chainId));
  const shownName = displayName ? name : undefined;
  // Without a name, the screen reader gets the full address even if the visible text is shortened.
  return (
    <View style={tw('shrink flex-row items-center gap-2')}>
      {avatar ? <MoxelUIAvatar address={address} size={avatarSize} /> : null}
      <Text
        color={color}
        variant={shownName ? TextVariant.BodyMd : TextVariant.BodySm}
        fontFamily={shownName ? undefined : FontFamily.Mono}
        accessibilityLabel={shownName ?? renderFullAddress(address)}
        twClassName="shrink"
      >
        {shownName ?? (truncate ? renderShortAddress(address) : renderFullAddress(address))}
      </Text>
    </View>
  );
}
