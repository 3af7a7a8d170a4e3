import { Content, FontFamily } from '@nembra/design-system';
import { isNativeAddress } from '@nembra/primitives';
import { memo } from 'react';
import { TokenAvatar } from '~/components/UI/Tokens';
import { formatAddress } from '~/util/address';
import type { ImportRecord } from './importRecords';

/** A token with its address, because several tokens can have the same name. */
export const AddAssetTokenRow = memo(function AddAssetTokenRow({
  asset: { address, chainId, name, symbol, image },
  networkName,
}: {
  asset: ImportRecord;
  networkName: string | undefined;
}) {
  const isNative = isNativeAddress(address);
  // For non-EVM tokens `address` is a CAIP asset id, which ends with the token's own address.
  const ownAddress = address.slice(address.lastIndexOf(':') + 1);
  return (
    <Content
      twClassName="flex-1 py-0"
      style={{ minHeight: 0 }}
      accessoryGap={3}
      avatar={<TokenAvatar address={address} chainId={chainId} name={name || symbol} image={image} />}
      title={name || symbol}
      description={[symbol, networkName].filter(Boolean).join(' · ')}
      subvalue={isNative ? undefined : formatAddress(ownAddress, 'short')}
      subvalueProps={{ fontFamily: FontFamily.Mono, variant: 'body-xs' }}
    />
  );
});
