import { areAddressesEqual } from '@nembra/primitives';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { TokenAmount } from '../amounts/TransferProvider';
import { NetworkFeeDetailsRow } from '../fees/NetworkFeeDetailsRow';
import { HeroRow } from '../hero/HeroRow';
import { Name } from '../names/Name';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { AdvancedDetailsSection } from '../rows/AdvancedDetailsSection';
import { ConfirmationNetworkRow } from '../rows/ConfirmationNetworkRow';
import { FromRow, FromToRow } from '../rows/FromToRow';
import { InfoRow } from '../rows/InfoRow';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { TotalRow } from '../rows/TotalRow';
import { ValueRow } from '../rows/ValueRow';
import { SimulationDetails } from '../simulation/SimulationDetails';
import { ConfirmationInfoComponentIDs } from '../testIds';
import { TokenContractRow } from '../tokens/TokenContractRow';

export function TransferInfo({ transfer }: { transfer: TokenAmount }) {
  const { txParams } = useTransactionMetadataOrThrow();
  const { owner, recipient, tokenAddress } = transfer;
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
      {areAddressesEqual(owner, txParams.from) ? null : (
        <InfoRow label={strings('confirm.label.taken_from')}>
          <Name address={owner} />
        </InfoRow>
      )}
      <AdvancedDetailsSection />
    </View>
  );
}
