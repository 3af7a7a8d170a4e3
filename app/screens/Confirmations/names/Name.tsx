import { FontFamily, FontWeight, Text, Touchable, useTailwind } from '@nembra/design-system';
import { renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import { useConfirmationContext } from '../ConfirmationContext';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { AddressAvatar } from './AddressAvatar';
import { AddressSheet } from './AddressSheet';
import { TrustIcon } from './TrustIcon';
import { useDisplayName } from './useDisplayName';

/** An address as the value of a row: its name, or its shortened form. A tap shows it in full. */
export function Name({ address, isContract }: { address: string; isContract?: boolean }) {
  const tw = useTailwind();
  const { showSheet } = useConfirmationContext();
  const { name, image, state } = useDisplayName(address, useConfirmationRequest().chainId, isContract);
  return (
    <Touchable
      accessibilityRole="button"
      drawnSize={24}
      onPress={() => showSheet(<AddressSheet address={address} name={name} />)}
      style={tw('shrink flex-row items-center gap-2')}
    >
      <AddressAvatar address={address} image={image} size="sm" />
      <Text
        fontWeight={name ? FontWeight.Medium : undefined}
        fontFamily={name ? undefined : FontFamily.Mono}
        // After a long account name comes the name of its wallet.
        numberOfLines={name ? 2 : 1}
        twClassName="shrink"
      >
        {name ?? renderShortAddress(toFormattedAddress(address))}
      </Text>
      <TrustIcon address={address} state={state} />
    </Touchable>
  );
}
