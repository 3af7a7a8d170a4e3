import {
  FontFamily,
  FontWeight,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { FieldAlerts } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { useConfirmationContext } from '../ConfirmationContext';
import { AddressAvatar } from '../names/AddressAvatar';
import { AddressSheet } from '../names/AddressSheet';
import { Name } from '../names/Name';
import { TrustIcon } from '../names/TrustIcon';
import { useDisplayName } from '../names/useDisplayName';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { InfoRow } from './InfoRow';
import { InfoRowDivider, InfoSection } from './InfoSection';

/** Who gets it. The sender stands further down, in `FromRow`: it is rarely the one that is mistaken. */
export function FromToRow({ recipient }: { recipient: string }) {
  return (
    <InfoSection testID={ConfirmationRowComponentIDs.RECIPIENT}>
      <AddressDisplay address={recipient} label={strings('confirm.label.to')} />
      <FieldAlerts field={RowAlertKey.FromToAddress} />
      <InfoRowDivider />
    </InfoSection>
  );
}

export function FromRow() {
  const { from } = useConfirmationRequest();
  return from ? (
    <InfoRow label={strings('confirm.label.from')} testID={ConfirmationRowComponentIDs.FROM}>
      <Name address={from} />
    </InfoRow>
  ) : null;
}

export function FromToRowSkeleton() {
  const tw = useTailwind();
  return (
    <InfoSection>
      <View style={tw('min-h-18 flex-row items-center gap-4')}>
        <Skeleton width={40} height={40} twClassName="rounded-full" />
        <Skeleton width={110} height={32} />
      </View>
      <InfoRowDivider />
    </InfoSection>
  );
}

/** An address without a name stands whole: its two ends are what a thief copies. */
function AddressDisplay({ address, label }: { address: string; label: string }) {
  const tw = useTailwind();
  const { showSheet } = useConfirmationContext();
  const { name, image, state } = useDisplayName(address, useConfirmationRequest().chainId);
  const whole = toFormattedAddress(address);
  return (
    <Touchable
      accessibilityRole="button"
      onPress={() => showSheet(<AddressSheet address={address} name={name} />)}
      style={tw('min-h-18 flex-row items-center gap-4')}
    >
      <AddressAvatar address={address} image={image} size="lg" />
      <View style={tw('flex-1')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {label}
        </Text>
        {name ? (
          <Text fontWeight={FontWeight.Medium} numberOfLines={1}>
            {name}
          </Text>
        ) : (
          <Text fontFamily={FontFamily.Mono}>{`${whole.slice(0, 22)}\n${whole.slice(22)}`}</Text>
        )}
      </View>
      {name ? (
        <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono}>
          {renderShortAddress(whole)}
        </Text>
      ) : null}
      <TrustIcon address={address} state={state} />
    </Touchable>
  );
}
