import { Tag, TagSeverity, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

/** Marks a token that can be deposited into the money account without a fee. */
export function NoFeeTag({ testID = 'no-fee-tag' }: { testID?: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('shrink-0')}>
      <Tag severity={TagSeverity.Info} testID={testID}>
        {strings('money.potential_earnings.no_fee')}
      </Tag>
    </View>
  );
}
