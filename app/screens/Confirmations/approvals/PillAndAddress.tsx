/*
 * Draws what an approval covers as a rounded pill, followed by the name of the contract, and puts
 * a thumbnail in front for a single collectible.
 */
import { Text, useTailwind } from '@nembra/design-system';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { View } from 'react-native';
import { Name } from '../names/Name';
import { ApproveComponentIDs } from '../testIds';
import { NftThumbnail } from '../tokens/NftThumbnail';

type PillAndAddressProps = {
  /** Formatted for display. */
  amount?: string;
  /**
   * Chooses between the amount and the id. `ContractRow` also sets it for the approval of a whole
   * collection, which has a text but no single id.
   */
  isERC20: boolean;
  /**
   * A decimal string, as `BigInt` throws on other text. Item "0" is a non-empty string and so
   * still gets its thumbnail.
   */
  tokenId?: string;
  /**
   * `to` has to be the token's contract, which for Permit2 is not the one that is called.
   */
  transactionMetadata: Pick<TransactionMeta, 'txParams'>;
};

/** The amount or the collectible's id, and the contract. */
export function PillAndAddress({ amount, isERC20, tokenId, transactionMetadata }: PillAndAddressProps) {
  const tw = useTailwind();
  const { to } = transactionMetadata.txParams;
  return (
    <View style={tw('shrink flex-row flex-wrap items-center justify-end gap-1')}>
      {isERC20 || !tokenId ? null : <NftThumbnail address={to} tokenId={BigInt(tokenId)} />}
      <Pill text={(isERC20 ? amount : `#${tokenId}`) ?? ''} testID={ApproveComponentIDs.SPENDING_CAP_VALUE} />
      {to ? <Name address={to} isContract /> : null}
    </View>
  );
}

export function Pill({ text, testID }: { text: string; testID?: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('shrink flex-row items-center justify-center self-center rounded-full bg-muted px-3 py-1')}>
      <Text testID={testID} twClassName="shrink">
        {text}
      </Text>
    </View>
  );
}
