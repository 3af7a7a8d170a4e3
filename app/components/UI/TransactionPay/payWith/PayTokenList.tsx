import { Button, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { strings } from '~/locales/i18n';
import type { PayToken } from '~/selectors/payTokens';
import { PayWithSheetTestIds } from '../testIds';
import { NetworkFilter } from './NetworkFilter';
import { PaymentMethodRow, type PaymentMethodRowProps } from './PaymentMethodRow';

/** The most rows drawn at once, the most valuable first: an account can receive a thousand scam tokens. */
const ROWS_AT_ONCE = 30;

type Props = { tokens: readonly PayToken[]; toRow: (token: PayToken) => PaymentMethodRowProps };

/** All tokens, with a search and a network filter. */
export function PayTokenList({ tokens, toRow }: Props) {
  const tw = useTailwind();
  const [query, setQuery] = useState('');
  const [selectedChainId, selectChain] = useState<string>();
  const [rowCount, setRowCount] = useState(ROWS_AT_ONCE);
  const sought = query.trim().toLowerCase();
  const found = tokens.filter(
    ({ address, chainId, name, symbol }) =>
      (!selectedChainId || chainId === selectedChainId) &&
      (address.toLowerCase() === sought || [name, symbol].some((text) => text.toLowerCase().includes(sought))),
  );

  return (
    <View style={tw('gap-3')}>
      <SearchTextField
        testID={PayWithSheetTestIds.SEARCH}
        value={query}
        onChangeText={setQuery}
        placeholder={strings('pay.search_tokens')}
      />
      <NetworkFilter
        chainIds={[...new Set(tokens.map(({ chainId }) => chainId))]}
        selectedChainId={selectedChainId}
        onSelect={selectChain}
      />
      <View role="radiogroup">
        {found.slice(0, rowCount).map((token) => {
          const row = toRow(token);
          return <PaymentMethodRow key={row.id} {...row} />;
        })}
      </View>
      {found.length === 0 ? <Text color={TextColor.TextAlternative}>{strings('pay.no_tokens')}</Text> : null}
      {found.length > rowCount ? (
        <Button isFullWidth variant="secondary" onPress={() => setRowCount(rowCount + ROWS_AT_ONCE)}>
          {strings('pay.show_more')}
        </Button>
      ) : null}
    </View>
  );
}
