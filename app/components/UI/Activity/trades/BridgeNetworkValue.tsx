import { Box, Text, TextColor } from '@nembra/design-system';
import { ActivityDetailsNetworkValue, useActivityNetworkName } from '../details/cells';

export function BridgeNetworkValue({
  sourceChainId,
  destinationChainId = sourceChainId,
}: {
  sourceChainId: string;
  destinationChainId?: string;
}) {
  const source = useActivityNetworkName(sourceChainId);
  const destination = useActivityNetworkName(destinationChainId);
  const from = <ActivityDetailsNetworkValue chainId={sourceChainId} name={source} />;
  if (destinationChainId === sourceChainId) return from;
  return (
    <Box twClassName="shrink flex-row flex-wrap items-center justify-end gap-2">
      {from}
      <Text color={TextColor.TextAlternative}>→</Text>
      <ActivityDetailsNetworkValue chainId={destinationChainId} name={destination} />
    </Box>
  );
}
