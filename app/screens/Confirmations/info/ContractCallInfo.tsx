import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { NetworkFeeDetailsRow } from '../fees/NetworkFeeDetailsRow';
import { Name } from '../names/Name';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { ConfirmationNetworkRow } from '../rows/ConfirmationNetworkRow';
import { FromRow } from '../rows/FromToRow';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { ValueRow } from '../rows/ValueRow';
import { ConfirmationInfoComponentIDs } from '../testIds';

export function ContractCallInfo() {
  const { txParams } = useTransactionMetadataOrThrow();
  return (
    <View testID={ConfirmationInfoComponentIDs.CONTRACT_INTERACTION}>
      <RequestOriginRow />
      {txParams.to ? (
        <AlertRow field={RowAlertKey.InteractingWith} label={strings('confirm.label.interacting_with')}>
          <Name address={txParams.to} />
        </AlertRow>
      ) : null}
      <ValueRow />
      <NetworkFeeDetailsRow />
      <ConfirmationNetworkRow />
      <FromRow />
    </View>
  );
}
