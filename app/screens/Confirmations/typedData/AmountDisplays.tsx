import { Text, Touchable, useTailwind } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { describeAmount } from '../amounts/describeAmount';
import { useConfirmationContext } from '../ConfirmationContext';
import { AddressSheet } from '../names/AddressSheet';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { InfoRowSkeleton } from '../rows/InfoRow';
import { useTokenAsset } from '../tokens/useTokenAsset';
import { useTrackERC20WithoutDecimalInformation } from './useTrackERC20WithoutDecimalInformation';

/** An amount of the native coin, given in its smallest unit. */
export function NativeAmountDisplay({ amount }: { amount: bigint }) {
  return <AmountPill text={describeAmount(useTokenAsset(undefined), amount).text} />;
}

type TokenAmountDisplayProps = {
  tokenAddress: Hex;
  amount: bigint;
  tokenId?: bigint;
  /** The amount is a number of items of the collection, whichever they are. */
  isAnyItem?: boolean;
};

/** An amount of a token, or a collectible. A tap shows its contract. */
export function TokenAmountDisplay({ tokenAddress, amount, tokenId, isAnyItem }: TokenAmountDisplayProps) {
  const { showSheet } = useConfirmationContext();
  const { chainId } = useConfirmationRequest();
  const asset = useTokenAsset(tokenAddress);
  useTrackERC20WithoutDecimalInformation(
    chainId,
    tokenAddress,
    asset.isPending ? undefined : { standard: asset.type, decimals: asset.decimals },
  );
  if (asset.isPending) return <InfoRowSkeleton />;
  const name = asset.name ?? asset.displayName;
  return (
    <AmountPill
      text={
        isAnyItem
          ? strings('confirm.decoded.any_item', { amount: String(amount), name })
          : describeAmount(asset, amount, tokenId).text
      }
      onPress={() => showSheet(<AddressSheet address={tokenAddress} name={asset.displayName} />)}
    />
  );
}

function AmountPill({ text, onPress }: { text: string; onPress?: () => void }) {
  const tw = useTailwind();
  return (
    <Touchable
      drawnSize={32}
      isDisabled={!onPress}
      onPress={onPress}
      style={tw('shrink items-center justify-center rounded-full bg-alternative px-3 py-1')}
      pressedStyle={tw('bg-alternative-pressed')}
    >
      <Text twClassName="text-center">{text}</Text>
    </Touchable>
  );
}
