/*
 * Lays out a transfer of coins, tokens or a collectible: the amount on top, then the parties, the
 * simulated changes, the fee and the total. The caller has already read the transfer from the
 * request and hands it in, while the transaction itself is only consulted for coins sent along.
 */
import { View } from 'react-native';
import type { TokenAmount } from '../amounts/TransferProvider';
import { NetworkFeeDetailsRow } from '../fees/NetworkFeeDetailsRow';
import { HeroRow } from '../hero/HeroRow';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { AdvancedDetailsSection } from '../rows/AdvancedDetailsSection';
import { ConfirmationNetworkRow } from '../rows/ConfirmationNetworkRow';
import { FromRow, FromToRow } from '../rows/FromToRow';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { TotalRow } from '../rows/TotalRow';
import { ValueRow } from '../rows/ValueRow';
import { SimulationDetails } from '../simulation/SimulationDetails';
import { ConfirmationInfoComponentIDs } from '../testIds';
import { TokenContractRow } from '../tokens/TokenContractRow';

export function TransferInfo({ transfer }: { transfer: TokenAmount }) {
  const { txParams } = useTransactionMetadataOrThrow();
  const { recipient, tokenAddress } = transfer;
  // For a transfer of coins, the value is the main figure already, so a row would repeat it. Only
  // a token transfer that carries coins as well needs the row, and a missing value counts as zero.
  const alsoSendsCoins = tokenAddress && BigInt(txParams.value ?? 0) > 0n;
  return (
    <View testID={ConfirmationInfoComponentIDs.TRANSFER}>
      <HeroRow />
      <FromToRow recipient={recipient} />
      <TokenContractRow address={tokenAddress} />
      <SimulationDetails />
      <RequestOriginRow />
      {alsoSendsCoins ? <ValueRow /> : null}
      <NetworkFeeDetailsRow />
      <TotalRow transfer={transfer} />
      <ConfirmationNetworkRow />
      <FromRow />
      <AdvancedDetailsSection />
    </View>
  );
}
