import { Text, TextVariant } from '@nembra/design-system';
import { areAddressesEqual, type Hex, toHex } from '@nembra/primitives';
import type { SignInMessage } from '@nembra/signature-controller';
import { strings, type TextKey } from '~/locales/i18n';
import { formatDateAndTime } from '~/util/intl';
import { useNetworkInfo } from '../names/useNetworkInfo';
import { InfoRow, InfoRowVariant } from '../rows/InfoRow';
import { toVisibleText } from './toVisibleText';

/** The fields of a sign-in message. Its account and network are shown only if they differ from those above. */
export function DetailedSIWEMessage({ siwe, signer, chainId }: { siwe: SignInMessage; signer: string; chainId: Hex }) {
  const namedChainId = toHex(siwe.chainId);
  const network = useNetworkInfo(namedChainId);
  const fields: [TextKey, string | undefined][] = [
    ['confirm.siwe.domain', siwe.scheme ? `${siwe.scheme}://${siwe.domain}` : siwe.domain],
    ['confirm.siwe.uri', siwe.uri],
    ['confirm.label.address', areAddressesEqual(siwe.address, signer) ? undefined : siwe.address],
    ['confirm.label.network', namedChainId === chainId ? undefined : network.name],
    ['confirm.siwe.issued', formatTime(siwe.issuedAt)],
    ['confirm.siwe.not_before', formatTime(siwe.notBefore)],
    ['confirm.siwe.expires', formatTime(siwe.expirationTime)],
    ['confirm.siwe.nonce', siwe.nonce],
    ['confirm.siwe.request_id', siwe.requestId],
  ];
  return (
    <>
      {siwe.statement ? <Text twClassName="pb-3">{toVisibleText(siwe.statement)}</Text> : null}
      {fields.map(([key, value]) =>
        value ? (
          <InfoRow key={key} label={strings(key)} rowVariant={InfoRowVariant.Small}>
            {toVisibleText(value)}
          </InfoRow>
        ) : null,
      )}
      {siwe.resources.length > 0 ? (
        <InfoRow label={strings('confirm.siwe.resources')} rowVariant={InfoRowVariant.Small} valueOnNewLine>
          {/* A single text element, because a page may list thousands of resources. */}
          <Text variant={TextVariant.BodySm}>{toVisibleText(siwe.resources.join('\n'))}</Text>
        </InfoRow>
      ) : null}
    </>
  );
}

/** A value that is not a valid time is shown unchanged. */
function formatTime(written: string | undefined): string | undefined {
  const time = /^\d{4}-\d\d-\d\dT[\d:.]+(Z|[+-]\d\d:\d\d)$/i.test(written ?? '')
    ? Date.parse(written ?? '')
    : Number.NaN;
  return Number.isNaN(time) ? written : formatDateAndTime(time);
}
