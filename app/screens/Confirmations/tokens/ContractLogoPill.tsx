/*
 * Draws a rounded label with an icon for a contract of the current request. A name without an
 * image gets an icon from its first letter; in the other cases `AddressAvatar` draws the address
 * or the image.
 */
import { Text, useTailwind } from '@nembra/design-system';
import { type Hex, renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { AddressAvatar } from '../names/AddressAvatar';
import { useDisplayName } from '../names/useDisplayName';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { TokenSymbolIcon } from './TokenSymbolIcon';

/** A contract's logo and name, or its address if they are unverified. */
export function ContractLogoPill({ address }: { address: Hex }) {
  const tw = useTailwind();
  // The request's chain is part of the lookup because one address can hold different contracts on
  // different chains.
  const { name, image } = useDisplayName(address, useConfirmationRequest().chainId, true);
  return (
    <View style={tw('flex-row items-center gap-2 self-start rounded-full bg-muted py-1 pl-1 pr-3')}>
      {name && !image ? <TokenSymbolIcon symbol={name} /> : <AddressAvatar address={address} image={image} size="sm" />}
      <Text twClassName="shrink">{name ?? renderShortAddress(toFormattedAddress(address))}</Text>
    </View>
  );
}
