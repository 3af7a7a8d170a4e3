import { FontWeight, Text, TextVariant } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { countEntries, type TypedData } from '@nembra/signature-controller';
import { strings } from '~/locales/i18n';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { SignedMessageSection } from '../signatures/SignedMessageSection';
import { toVisibleText } from '../signatures/toVisibleText';
import { DataTree } from './DataTree';
import { getTypedData, readSignedFields } from './permits';
import { listTokens, useTokenDecimalsInTypedSignRequest } from './useTokenDecimalsInTypedSignRequest';

const MOST_ENTRIES_WITH_NAMES = 200;

/** All that is signed: the fields of the message, and the domain that says for whom it is meant. */
export function TypedDataMessage() {
  const request = useSignatureRequest();
  const data = getTypedData(request);
  return request && data ? <Fields key={request.id} data={data} chainId={request.chainId} /> : null;
}

function Fields({ data, chainId }: { data: TypedData; chainId: Hex }) {
  const { domain, message } = readSignedFields(data);
  const contract = domain.verifyingContract;
  const tokenDecimals = useTokenDecimalsInTypedSignRequest(
    useSignatureRequest(),
    message,
    // If the message names tokens itself, the verifying contract is not the token.
    contract?.type === 'address' && listTokens(message).length === 0 ? (contract.value as Hex) : undefined,
  );
  const hasNames = countEntries(message) <= MOST_ENTRIES_WITH_NAMES;
  const context = { chainId, primaryType: data.primaryType, tokenDecimals, hasNames };
  return (
    <SignedMessageSection copyText={JSON.stringify(data)}>
      <Heading>{toVisibleText(data.primaryType)}</Heading>
      <DataTree {...context} data={message} />
      <Heading>{strings('confirm.typed_data.domain')}</Heading>
      <DataTree {...context} data={domain} primaryType="EIP712Domain" />
    </SignedMessageSection>
  );
}

const Heading = ({ children }: { children: string }) => (
  <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Bold} twClassName="pt-3 pb-1">
    {children}
  </Text>
);
