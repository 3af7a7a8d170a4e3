/*
 * Draws quotes as a radio group of rows and supplies placeholder entries for the time while quotes
 * load.
 */
import { View } from 'react-native';
import { type QuoteRowFields, QuoteRowView } from './QuoteRow';

type QuoteListEntry = Omit<QuoteRowFields, 'providerName'> & { provider: { name: string } };

/**
 * Two loading rows; the ids 1 and 2 serve as their keys.
 */
export const QUOTES_PLACEHOLDER_DATA: readonly QuoteListEntry[] = ['1', '2'].map((quoteRequestId) => ({
  provider: { name: ' ' },
  quoteRequestId,
  // Required by the row type; loading rows are disabled anyway.
  onPress: () => undefined,
  loading: true,
}));

export function QuoteList({ data }: { data: readonly QuoteListEntry[] }) {
  return (
    <View role="radiogroup">
      {data.map(({ provider, ...fields }) => (
        <QuoteRowView key={fields.quoteRequestId} {...fields} providerName={provider.name} />
      ))}
    </View>
  );
}
