import { AvatarNetwork, FontWeight, Text, useTailwind } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useNetworkInfo } from '../names/useNetworkInfo';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { InfoRow, InfoRowSkeleton } from './InfoRow';

export function ConfirmationNetworkRow() {
  const { chainId } = useConfirmationRequest();
  if (!chainId) return <InfoRowSkeleton />;
  return (
    <InfoRow label={strings('confirm.label.network')} testID={ConfirmationRowComponentIDs.NETWORK}>
      <NetworkDisplay chainId={chainId} />
    </InfoRow>
  );
}

export function NetworkDisplay({ chainId }: { chainId: Hex }) {
  const tw = useTailwind();
  const { name, src } = useNetworkInfo(chainId);
  return (
    <View style={tw('shrink flex-row items-center gap-2')}>
      <AvatarNetwork name={name} src={src} size="sm" />
      <Text fontWeight={FontWeight.Medium} twClassName="shrink">
        {name}
      </Text>
    </View>
  );
}
