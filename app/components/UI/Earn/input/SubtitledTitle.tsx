import { FontWeight, Text, TextColor, TextVariant } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatPercent } from '~/util/earn';
import type { EarnToken } from '../earnTokens/types';
import { EARN_HEADER_SUBTITLE_TEST_IDS } from './testIds';

/** The screen's title, with the token's yearly rate below it. */
export function SubtitledTitle({ title, token }: { title: string; token: EarnToken }) {
  const { apr } = token.experience;
  return (
    <View>
      <Text fontWeight={FontWeight.Medium}>{title}</Text>
      {apr ? (
        <Text
          variant={TextVariant.BodySm}
          color={TextColor.TextAlternative}
          testID={EARN_HEADER_SUBTITLE_TEST_IDS.HEADER_SUBTITLE}
        >
          {strings('earn_amount.earning', { rate: formatPercent(apr) })}
        </Text>
      ) : null}
    </View>
  );
}
