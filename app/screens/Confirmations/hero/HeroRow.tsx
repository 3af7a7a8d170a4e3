/*
 * Picks the main figure of a transfer: a skeleton while the asset loads, a collectible's card, or
 * a token amount with its value in fiat. The share of the balance and the alerts on the amount
 * follow below it. A known theft drops the token figure and has the share line name the amount
 * instead.
 */
import { Figure, getFigureSize, Skeleton, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { FieldAlerts } from '../alerts/AlertRow';
import { useIsKnownTheft } from '../alerts/security/useSecurityAlertResponse';
import { RowAlertKey } from '../alerts/types';
import { type TokenAmount, useTokenAmount } from '../amounts/TransferProvider';
import { useFiatFormatter } from '../amounts/useFiatFormatter';
import { ConfirmationRowComponentIDs } from '../testIds';
import { HeroNft } from './HeroNft';
import { ShareOfBalance } from './ShareOfBalance';

/** The amount that is sent, as the screen's main figure. */
export function HeroRow() {
  const tw = useTailwind();
  const transfer = useTokenAmount();
  const isKnownTheft = useIsKnownTheft();
  // Requests that are not transfers have no figure. The return has to stay below the hooks, which
  // React needs to run in the same order on each render.
  if (!transfer) return null;
  if (transfer.asset.isPending) return <HeroRowSkeleton />;
  return (
    <View style={tw('pb-6')} testID={ConfirmationRowComponentIDs.HERO}>
      {transfer.tokenId !== undefined ? <HeroNft transfer={transfer} /> : null}
      {/* The theft warning has already named the amount. */}
      {transfer.tokenId === undefined && !isKnownTheft ? <HeroToken transfer={transfer} /> : null}
      <ShareOfBalance transfer={transfer} namesAmount={isKnownTheft} />
      <FieldAlerts field={RowAlertKey.Amount} />
    </View>
  );
}

/**
 * Keeps the gap and bottom space of HeroToken, so that the rows below move little when the amount
 * arrives.
 */
export function HeroRowSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2 pb-6')}>
      <Skeleton width={200} height={64} />
      <Skeleton width={90} height={24} />
    </View>
  );
}

function HeroToken({ transfer: { amountText, asset, fiatValue } }: { transfer: TokenAmount }) {
  const tw = useTailwind();
  const formatFiat = useFiatFormatter({ fractionDigits: 2 });
  // Without a readable text for the amount, a warning takes the figure's place under the same test
  // ID, rather than a raw number that could mislead.
  if (amountText === undefined) {
    return (
      <Text
        variant={TextVariant.HeadingLg}
        color={TextColor.WarningDefault}
        testID={ConfirmationRowComponentIDs.HERO_AMOUNT}
      >
        {strings('confirm.unreadable_amount')}
      </Text>
    );
  }
  // The unit counts towards the length: "1234567.123456789 LUSD" has 22 characters and still fits
  // the Figure, while one more digit switches to the wrapping text.
  const exact = `${amountText} ${asset.displayName}`;
  return (
    <View style={tw('gap-2 pb-6')}>
      {exact.length > LONGEST_FIGURE ? (
        <Text
          variant={TextVariant.HeadingLg}
          // An enlarged figure would wrap between its digits.
          maxFontSizeMultiplier={1}
          style={{ fontSize: Math.max(LEAST_SIZE, Math.min(LONG_FIGURE_SIZE, getFigureSize(exact))) }}
          testID={ConfirmationRowComponentIDs.HERO_AMOUNT}
        >
          {exact}
        </Text>
      ) : (
        <Figure amount={amountText} unit={asset.displayName} testID={ConfirmationRowComponentIDs.HERO_AMOUNT} />
      )}
      {fiatValue ? <Text color={TextColor.TextAlternative}>{formatFiat(fiatValue)}</Text> : null}
    </View>
  );
}

/**
 * Upper limit for the wrapping text: a computed size of 40 becomes 28, and 20 stays 20.
 */
const LONG_FIGURE_SIZE = 28;
/**
 * Lower limit, applied last: a computed size of 9 becomes 14, and the text takes more lines
 * instead of shrinking further.
 */
const LEAST_SIZE = 14;
/** A longer figure wraps: on one line it would lose digits, or its unit. */
const LONGEST_FIGURE = 22;
