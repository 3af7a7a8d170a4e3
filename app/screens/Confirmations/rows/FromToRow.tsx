import {
  FontWeight,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useOneLine,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { FieldAlerts } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { useConfirmationContext } from '../ConfirmationContext';
import { AddressAvatar } from '../names/AddressAvatar';
import { AddressSheet } from '../names/AddressSheet';
import { Name } from '../names/Name';
import { NameAndAddress } from '../names/NameAndAddress';
import { TrustIcon } from '../names/TrustIcon';
import { useDisplayName } from '../names/useDisplayName';
import { WholeAddress } from '../names/WholeAddress';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { InfoRow } from './InfoRow';
import { InfoRowDivider, InfoSection } from './InfoSection';

/** The recipient. The sender has its own row further down (`FromRow`), because it is rarely the wrong one. */
export function FromToRow({ recipient }: { recipient: string }) {
  return (
    <InfoSection testID={ConfirmationRowComponentIDs.RECIPIENT}>
      <AddressDisplay address={recipient} />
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

/** An address without a known name is marked as such and shown in full: scammers imitate its two ends. */
function AddressDisplay({ address }: { address: string }) {
  const tw = useTailwind();
  const { showSheet } = useConfirmationContext();
  const { name, image, state } = useDisplayName(address, useConfirmationRequest().chainId);
  const oneLine = useOneLine();
  return (
    <Touchable
      accessibilityRole="button"
      onPress={() => showSheet(<AddressSheet address={address} name={name} />)}
      style={tw('min-h-18 flex-row items-center gap-4')}
    >
      <AddressAvatar address={address} image={image} size="lg" />
      <NameAndAddress address={name ? address : undefined}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings(name ? 'confirm.label.to' : 'send.to_unknown')}
        </Text>
        {name ? (
          <Text fontWeight={FontWeight.Medium} numberOfLines={oneLine}>
            {name}
          </Text>
        ) : (
          <WholeAddress address={address} />
        )}
      </NameAndAddress>
      <TrustIcon address={address} state={state} />
    </Touchable>
  );
}
