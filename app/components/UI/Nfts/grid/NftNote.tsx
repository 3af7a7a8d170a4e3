import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

/** Warning below the grid: an NFT can be named "+3,000 USDC" and show a coin, but is no money. */
export function NftNote() {
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
      {strings('nft_details.anybody')}
    </Text>
  );
}
