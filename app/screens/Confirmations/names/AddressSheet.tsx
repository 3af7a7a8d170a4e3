import { TextVariant, useTailwind } from '@nembra/design-system';
import { toFormattedAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { CopyButton } from '../rows/CopyButton';
import { ConfirmationSheet } from '../sheets/ConfirmationSheet';
import { WholeAddress } from './WholeAddress';

/** Shows the full address behind a shortened one or a name. */
export function AddressSheet({ address, name }: { address: string; name?: string }) {
  const tw = useTailwind();
  const whole = toFormattedAddress(address);
  return (
    <ConfirmationSheet title={name ?? strings('confirm.label.address')}>
      <View style={tw('flex-row items-center gap-3 py-2')}>
        <WholeAddress address={address} variant={TextVariant.BodyLg} selectable twClassName="flex-1" />
        <CopyButton copyText={whole} />
      </View>
    </ConfirmationSheet>
  );
}
