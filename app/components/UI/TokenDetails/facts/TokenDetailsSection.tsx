/*
 * Lists a token's market figures and contract details as two groups of labelled rows. The figures
 * go through formatMarketDetails and the details through resolveTokenDetails; both mark unknown
 * values with null, which drops the row. The market group goes away with its last row, while the
 * second group always has the network. The address row is a component of its own because it keeps
 * state.
 */
import type { MarketData } from '@nembra/api-platform-client';
import {
  FontFamily,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { useCopyTokenContractAddress } from '../actions/useCopyTokenContractAddress';
import { TokenOverviewSelectorsIDs as ids } from '../testIds';
import type { Token } from '../useToken';
import { formatMarketDetails, MARKET_FIELDS } from './formatMarketDetails';
import { getShownContractAddress, resolveTokenDetails } from './getTokenDetails';
import { TokenDetailsListItem } from './TokenDetailsListItem';

export type TokenDetailsSectionProps = {
  token: Token;
  figures?: MarketData;
  networkName: string;
  onCopied: () => void;
};

const LIST = 'gap-6 border-t border-muted py-5';
/**
 * In characters: a list text of 24 stays beside its label, one of 25 goes below it.
 */
const LONGEST_INLINE_VALUE = 24;

/** The token's market data and contract details. Unknown values have no row. */
export function TokenDetailsSection({ token, figures, networkName, onCopied }: TokenDetailsSectionProps) {
  const tw = useTailwind();
  const currentCurrency = useSelector(selectCurrentCurrency);
  // Without figures, the empty object gives null for each field and so no market rows. Amounts are
  // formatted as they come, at a rate of 1.
  const market = formatMarketDetails(figures ?? {}, { locale, currentCurrency, needsConversion: false });
  // Returning an empty array makes flatMap leave the field out, and the rows keep the order of
  // MARKET_FIELDS.
  const marketRows = MARKET_FIELDS.flatMap((field) => {
    const value = market[field];
    return value ? <TokenDetailsListItem key={field} label={strings(`token.market.${field}`)} value={value} /> : [];
  });
  // The decimals are compared with null below, not tested for truth, so that a 0 still gets its
  // row. The list can be an empty string, which gets none.
  const { tokenDecimal, tokenList } = resolveTokenDetails(token);
  // The contractAddress of the details above isn't used, since for a native coin it can be the
  // zero address. This helper gives null there, which drops the row.
  const address = getShownContractAddress(token);

  return (
    <>
      {marketRows.length > 0 ? (
        <View style={tw(LIST)} testID={ids.MARKET_DETAILS}>
          {marketRows}
        </View>
      ) : null}
      <View style={tw(LIST)} testID={ids.TOKEN_DETAILS}>
        <TokenDetailsListItem label={strings('asset_details.network')} value={networkName} />
        {address ? <ContractAddress address={address} onCopied={onCopied} /> : null}
        {tokenDecimal === null ? null : (
          <TokenDetailsListItem label={strings('token.token_decimal')} value={String(tokenDecimal)} />
        )}
        {tokenList ? (
          <TokenDetailsListItem
            label={strings('token.token_list')}
            value={tokenList}
            isStacked={tokenList.length > LONGEST_INLINE_VALUE}
          />
        ) : null}
      </View>
    </>
  );
}

/** A press copies the address, and shows it in full. */
function ContractAddress({ address, onCopied }: { address: string; onCopied: () => void }) {
  const tw = useTailwind();
  // Nothing sets this back, so the address stays in full for as long as the component is mounted.
  const [isWhole, setWhole] = useState(false);
  const copy = useCopyTokenContractAddress(address, onCopied);
  return (
    <TokenDetailsListItem label={strings('token.contract_address')} isStacked={isWhole}>
      <Touchable
        accessibilityLabel={strings('token.copy_contract_address', { address })}
        drawnSize={24}
        onPress={() => {
          // The full address appears at once, without waiting for the copy or depending on its
          // success.
          setWhole(true);
          void copy();
        }}
        style={tw('max-w-full flex-row items-center gap-2 rounded')}
        pressedStyle={tw('opacity-50')}
        testID={ids.COPY_ADDRESS}
      >
        <Text
          fontFamily={FontFamily.Mono}
          variant={isWhole ? TextVariant.BodyXs : undefined}
          twClassName="min-w-0 shrink"
        >
          {isWhole ? address : renderShortAddress(address)}
        </Text>
        <Icon name="Copy" size={IconSize.Md} color={IconColor.IconAlternative} />
      </Touchable>
    </TokenDetailsListItem>
  );
}
