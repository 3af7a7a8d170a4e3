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

/** The requester, and the contract and network for which the signature is valid, as far as the signed data say so. */
export function InfoSectionOriginAndDetails() {
  const request = useSignatureRequest();
  const data = getTypedData(request);
  if (!request || !data) return null;
  const { verifyingContract, chainId, salt } = readSignedFields(data).domain;
  // Some bridged tokens put their chain id into the salt.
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
