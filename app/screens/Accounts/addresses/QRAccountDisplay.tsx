/*
 * Draws an address over two lines, its first six and last four characters emphasised, inside a
 * button that hands the whole address to `copyAddress`. The text is cut by position, which
 * presumes at least 11 characters; with fewer, the slices would overlap.
 */
import { FontFamily, FontWeight, getFigureScale, Text, TextColor, Touchable, useTailwind } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ShareAddressIds as ids } from '../testIds';
import { copyAddress } from './copyAddress';

const STRONG = { fontWeight: FontWeight.Medium, color: TextColor.TextDefault, fontFamily: FontFamily.Mono };

/** An address in two lines with its ends in bold, which people compare. A press copies it. */
export function QRAccountDisplay({ address }: { address: string }) {
  const tw = useTailwind();
  // Rounding up gives the first line the extra character of an odd length. With 42 characters both
  // lines hold 21: 6 bold and 15 plain, then 17 plain and 4 bold.
  const half = Math.ceil(address.length / 2);
  // Taken from the first line, as the second is never longer. The bold parts get the same limit,
  // so that the whole address scales alike.
  const maxFontSizeMultiplier = getFigureScale(address.slice(0, half));
  return (
    <Touchable
      testID={ids.SHARE_ADDRESS_COPY_BUTTON}
      accessibilityLabel={address}
      accessibilityHint={strings('multichain_accounts.copy_address')}
      onPress={() => copyAddress(address)}
      style={tw('my-3 rounded-xl py-3')}
      pressedStyle={tw('bg-muted')}
    >
      <Text
        testID={ids.SHARE_ADDRESS_ACCOUNT_ADDRESS}
        color={TextColor.TextAlternative}
        fontFamily={FontFamily.Mono}
        maxFontSizeMultiplier={maxFontSizeMultiplier}
        twClassName="text-center"
      >
        <Text {...STRONG} maxFontSizeMultiplier={maxFontSizeMultiplier}>
          {address.slice(0, 6)}
        </Text>
        {`${address.slice(6, half)}\n${address.slice(half, -4)}`}
        <Text {...STRONG} maxFontSizeMultiplier={maxFontSizeMultiplier}>
          {address.slice(-4)}
        </Text>
      </Text>
    </Touchable>
  );
}
