import { isEthAddress, toChecksumAddress } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { strings } from '~/locales/i18n';
import { isEnsName, resolveEnsName } from '~/util/ens';
import type { SendRecipient } from '../review/findRecipientAlerts';
import { describeInvalidRecipient } from './describeInvalidRecipient';

export type ResolvedRecipient = {
  recipient?: SendRecipient;
  error?: string;
  isResolving?: boolean;
  /** Where asking again may help. */
  retry?(): void;
};

/** Whom this very text stands for. What was found for an earlier text is never given for a later one. */
export function useResolvedRecipient(text: string): ResolvedRecipient {
  const isName = isEnsName(text);
  const { data, isFetching, isPending, isError, refetch } = useQuery({
    queryKey: ['recipientName', text],
    queryFn: async () => (await resolveEnsName(text)) ?? null,
    enabled: isName,
    // No answer is kept: a name may stand for somebody else tomorrow.
    gcTime: 0,
    staleTime: 0,
    retry: false,
    networkMode: 'always',
  });

  if (!text) return {};
  if (isEthAddress(text)) return { recipient: { address: toChecksumAddress(text) } };
  if (!isName) return { error: describeInvalidRecipient(text) };
  if (isPending || isFetching) return { isResolving: true };
  if (isError) return { error: strings('address_book.name_lookup_failed'), retry: () => void refetch() };
  return data ? { recipient: { address: data, name: text } } : { error: strings('address_book.unknown_name') };
}
