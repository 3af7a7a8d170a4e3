/*
 * Draws the head of the lending screens: the token's picture, the amount with its symbol and, if
 * the token has a price, the fiat value.
 */
import { Figure, Text, TextColor, useTailwind } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TokenAvatar as TokenPicture } from '~/components/UI/Tokens';
import { locale } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatFiat } from '~/util/amounts';
import type { EarnToken } from '../earnTokens/types';
import { EarnLendingSelectorsIDs } from './testIds';

/**
 * Both amounts are ready-made decimal strings. Nothing here checks that they match, so the caller
 * has to derive them from the same input.
 */
type TokenHeroProps = {
  token: EarnToken;
  /** In whole tokens. */
  amount: string;
  amountFiat: string;
};

/** The amount to lend or withdraw, at the top of the screen. */
export function Erc20TokenHero({ token, amount, amountFiat }: TokenHeroProps) {
  const tw = useTailwind();
  const currency = useSelector(selectCurrentCurrency);
  // The price only decides whether the fiat line appears; the value itself is amountFiat,
  // formatted with two decimals in the current currency. Without a positive price the line is
  // hidden instead of showing a worthless amount.
  return (
    <View style={tw('gap-3 pb-6')}>
      <NetworkAndTokenImage token={token} />
      <Figure
        amount={formatTokenQuantity(amount, locale)}
        unit={token.symbol}
        testID={EarnLendingSelectorsIDs.HERO_AMOUNT}
      />
      {token.tokenFiatRate > 0 ? (
        <Text color={TextColor.TextAlternative}>{formatFiat(new BigNumber(amountFiat), currency, 2)}</Text>
      ) : null}
    </View>
  );
}

/**
 * The test id joins symbol and chain, as in 'earn-token-selector-USDT-0x1', which tells the same
 * token apart on two chains.
 */
function NetworkAndTokenImage({ token }: { token: EarnToken }) {
  const tw = useTailwind();
  const { address, chainId, image, symbol } = token;
  return (
    <View testID={`earn-token-selector-${symbol}-${chainId}`} style={tw('flex-row')}>
      <TokenPicture address={address} chainId={chainId} name={symbol} image={image} size="xl" />
    </View>
  );
}
