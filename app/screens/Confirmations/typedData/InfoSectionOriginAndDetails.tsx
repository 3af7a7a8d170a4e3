import { Text, TextColor } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { Name } from '../names/Name';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { ConfirmationNetworkRow } from '../rows/ConfirmationNetworkRow';
import { InfoRow } from '../rows/InfoRow';
import { InfoSection } from '../rows/InfoSection';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { getTypedData, readSignedFields } from './permits';

/** Who asks, and for which contract on which network the signature counts: as far as that is signed. */
export function InfoSectionOriginAndDetails() {
  const request = useSignatureRequest();
  const data = getTypedData(request);
  if (!request || !data) return null;
  const { verifyingContract, chainId, salt } = readSignedFields(data).domain;
  // Some bridged tokens name their network in the salt.
  const isBound = chainId ?? (salt?.type === 'bytes32' && Number(salt.value) === Number(request.chainId));
  return (
    <InfoSection>
      <RequestOriginRow />
      {isBound ? (
        <ConfirmationNetworkRow />
      ) : (
        <InfoRow label={strings('confirm.label.network')}>
          <Text color={TextColor.WarningDefault}>{strings('confirm.typed_data.any_network')}</Text>
        </InfoRow>
      )}
      {verifyingContract?.type === 'address' ? (
        <AlertRow field={RowAlertKey.InteractingWith} label={strings('confirm.label.interacting_with')}>
          <Name address={String(verifyingContract.value)} isContract />
        </AlertRow>
      ) : null}
    </InfoSection>
  );
}
